/** Whether a finger that pulls down moves content between it and the sheet, rather than the sheet. */
export function scrollsInside(target: Element, sheet: Element): boolean {
  for (let element: Element | null = target; element && element !== sheet; element = element.parentElement) {
    if (element.scrollTop > 0) return true
  }
  return false
}
