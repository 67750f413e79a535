interface Mail {
  readonly to: string
  readonly subject: string
  readonly body: string
}

/** A mail app comes to the front within this time, in milliseconds, or there is none. */
const patience = 1500

/** Opens a mail app on a message that is begun. False when none came: a page isn't told, it only sees that nothing covers it. */
export function writeMail({ to, subject, body }: Mail): Promise<boolean> {
  const link = document.createElement('a')
  link.href = `mailto:${to}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`
  return new Promise((resolve) => {
    const end = (hasLeft: boolean) => {
      clearTimeout(timer)
      removeEventListener('blur', onBlur)
      resolve(hasLeft)
    }
    const onBlur = () => end(true)
    const timer = setTimeout(() => end(false), patience)
    addEventListener('blur', onBlur)
    link.click()
  })
}
