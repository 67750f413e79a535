import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelReaderChromeText, VarnelReaderLanguageText } from '../../../text/groups/reader/chrome-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon, type VarnelIconName } from '../../../ui/icons/varnel-icon'
import type { TextDirection } from '../../look/text-style'
import type { ReaderPanel } from '../../session/reader-panels'
import styles from './reader-chrome.module.css'

/** Of the lower bar, in pixels; panels stand on it. */
export const readerBottomBarHeight = 64

export interface ReaderChromeProps extends TopBarProps, BottomBarProps {
  readonly visible: boolean
  /** For whoever has no finger on the page: Enter shows and hides the bars, and so does the focus when it comes to them. */
  readonly onToggle: () => void
  /** Above the progress bar. */
  readonly miniActions?: ComponentChildren
  readonly progressBar?: ComponentChildren
}

interface TopBarProps {
  readonly title: string
  readonly titleDirection?: TextDirection
  /** The chapter, as a rule; may be empty. */
  readonly subtitle: string
  readonly subtitleDirection?: TextDirection
  readonly onBack: () => void
  /** The buttons for these two are there only with them. */
  readonly onLanguage?: () => void
  readonly onShare?: () => void
}

interface BottomBarProps {
  /** A button for each, in this order. */
  readonly panels: readonly ReaderPanel[]
  readonly activePanel: ReaderPanel | null
  readonly onPanelSelected: (panel: ReaderPanel) => void
  /** What the panel of notes holds in this book. */
  readonly notesLabel?: string
}

/** The bars over a text, which come and go as one. Between them, taps reach the page. */
export function ReaderChrome({ visible, onToggle, miniActions, progressBar, ...bars }: ReaderChromeProps) {
  const chrome = useRef<HTMLDivElement>(null)
  const newestToggle = useRef(onToggle)
  newestToggle.current = onToggle

  useLayoutEffect(() => {
    const press = ({ key, target, defaultPrevented, ctrlKey, altKey, metaKey }: KeyboardEvent) => {
      const isTaken = defaultPrevented || ctrlKey || altKey || metaKey || (target as Element).closest(controls)
      if (key === 'Enter' && !isTaken && !chrome.current!.closest('[inert]')) newestToggle.current()
    }
    document.addEventListener('keydown', press)
    return () => document.removeEventListener('keydown', press)
  }, [])
  // A hidden button would go on taking the keys that turn pages.
  useLayoutEffect(() => {
    const focused = document.activeElement
    if (!visible && focused instanceof HTMLElement && chrome.current!.contains(focused)) focused.blur()
  }, [visible])

  /** A sheet that closes also gives the focus back to the button that opened it: no reason to cover the text again. */
  const meetFocus = ({ target }: FocusEvent) => {
    if (visible || !(target instanceof HTMLElement)) return
    if (target.matches(':focus-visible')) onToggle()
    else target.blur()
  }

  return (
    <div ref={chrome} class={styles.chrome} data-visible={visible} onFocusIn={meetFocus}>
      <TopBar {...bars} />
      <div class={styles.between} />
      {miniActions}
      {progressBar && <div class={styles.part}>{progressBar}</div>}
      <BottomBar {...bars} />
    </div>
  )
}

const controls = 'a, button, input, textarea, [popover], [role=dialog]'

function TopBar(props: TopBarProps) {
  const text = useText(VarnelReaderText)
  const { onLanguage, onShare } = props
  const trailing = Number(Boolean(onLanguage)) + Number(Boolean(onShare))
  return (
    <header class={styles.top} style={{ '--slots': Math.max(trailing, 1) }} data-key="reader-chrome-top-bar">
      <div class={styles.icons}>
        <TopButton
          icon="back"
          label={text.backSemanticLabel}
          isActive
          onTap={props.onBack}
          data-key="reader-chrome-back"
        />
      </div>
      <div class={styles.titles}>
        <p class={styles.title} dir={props.titleDirection}>
          {props.title}
        </p>
        {props.subtitle && (
          <p class={styles.subtitle} dir={props.subtitleDirection}>
            {props.subtitle}
          </p>
        )}
      </div>
      <div class={styles.icons}>
        {onLanguage && (
          <TopButton
            icon="globe"
            label={useText(VarnelReaderLanguageText).semanticLabel}
            onTap={onLanguage}
            data-key="reader-chrome-language"
          />
        )}
        {onShare && (
          <TopButton icon="share" label={text.shareSemanticLabel} onTap={onShare} data-key="reader-chrome-share" />
        )}
      </div>
    </header>
  )
}

interface TopButtonProps {
  readonly icon: VarnelIconName
  readonly label: string
  readonly isActive?: boolean
  readonly onTap: () => void
  readonly 'data-key': string
}

const TopButton = ({ icon, label, isActive = false, ...rest }: TopButtonProps) => (
  <VarnelPressable {...rest} class={styles.topButton} aria-label={label} data-active={isActive}>
    <VarnelIcon name={icon} size={24} color="currentColor" state={isActive ? 'active' : 'defaultState'} />
  </VarnelPressable>
)

const entries = {
  directory: { icon: 'library', key: 'reader-chrome-directory' },
  annotation: { icon: 'note', key: 'reader-chrome-annotations' },
  settings: { icon: 'settings', key: 'reader-chrome-settings' },
  appearance: { icon: 'sun', key: 'reader-chrome-appearance' },
} as const satisfies Record<ReaderPanel, { icon: VarnelIconName; key: string }>

function BottomBar({ panels, activePanel, onPanelSelected, notesLabel }: BottomBarProps) {
  const text = useText(VarnelReaderChromeText)
  return (
    <footer
      class={styles.bottom}
      style={{ '--height': `${readerBottomBarHeight}px` }}
      data-key="reader-chrome-bottom-bar"
    >
      {panels.map((panel) => {
        const isActive = panel === activePanel
        return (
          <VarnelPressable
            key={panel}
            class={styles.panelButton}
            onTap={() => onPanelSelected(panel)}
            aria-pressed={isActive}
            data-key={entries[panel].key}
          >
            <VarnelIcon
              name={entries[panel].icon}
              size={24}
              color="currentColor"
              accentColor={isActive ? 'var(--reader-accent)' : undefined}
            />
            <span class={styles.panelLabel}>{(panel === 'annotation' && notesLabel) || text[panel]}</span>
          </VarnelPressable>
        )
      })}
    </footer>
  )
}
