import type { PersonalLibraryReaderArgs } from '../../../common/route-arguments/personal-library-reader-args'
import { navigator } from '../../../navigation/navigator'
import { type PageProps, pageModule } from '../../../navigation/route'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { PersonalLibraryReaderController } from '../../session/own-books/personal-library-reader-controller'
import { ReaderAnnotationDrawer } from '../annotation/annotation-drawer'
import panelStyles from '../annotation/annotation-panel.module.css'
import { ReaderHighlightNotes } from '../annotation/highlight-notes'
import { ReaderPageLabel } from '../page-label'
import { ReaderCorner, ReaderFrame, ReaderLookPanel } from '../reader-frame'
import styles from '../reader-page.module.css'
import { ReaderMessage } from '../stage/reader-message'
import stageStyles from '../stage/stage.module.css'
import { ReaderStatusBanner } from '../status-banner'
import { OwnBookBars } from './own-book-bars'
import { OwnBookStage } from './own-book-stage'
import { PersonalLibraryLanguagePanel } from './personal-library-language-panel'

type Props = PageProps<PersonalLibraryReaderController>

const PersonalReaderPage = ({ controller }: Props) =>
  controller.core.isLost.value ? (
    <ReaderFrame reader={controller}>
      <LostAccess />
    </ReaderFrame>
  ) : (
    <ReaderFrame reader={controller}>
      <h1 class={styles.heading}>{controller.core.detail.value?.book.title}</h1>
      <OwnBookStage controller={controller} />
      <ReaderPageLabel reader={controller} />
      <ReaderCorner reader={controller} />
      <TranslationNotice controller={controller} />
      <LookPanel controller={controller} />
      <OwnBookBars controller={controller} />
      {controller.core.canAnnotate.value && <NotesDrawer controller={controller} />}
    </ReaderFrame>
  )

function LostAccess() {
  const text = useText(PersonalLibraryText)
  return (
    <div class={stageStyles.empty}>
      <ReaderMessage message={text.lostAccess} action={{ label: text.ok, onPress: () => navigator.pop() }} />
    </div>
  )
}

/** Tells over a text how its translation fares. */
function TranslationNotice({ controller: { translations } }: Props) {
  const text = useText(PersonalLibraryText)
  const notice = translations.notice.value
  const isPressable = notice === 'ready' || notice === 'stopped'
  return (
    notice && (
      <ReaderStatusBanner label={text.status(notice)} onTap={isPressable ? translations.tapNotice : undefined} />
    )
  )
}

/** A book is read in another language from the settings: there is no room for that in the bars. */
function LookPanel({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const { panels, translations } = controller
  const options = translations.options.value
  if (options.length < 2) return <ReaderLookPanel reader={controller} />
  const choices = (
    <PersonalLibraryLanguagePanel
      options={options}
      edition={controller.core.edition.value}
      onSelect={(edition) => {
        panels.close()
        translations.select(edition)
      }}
    />
  )
  return <ReaderLookPanel reader={controller} editions={{ title: text.languagePanelTitle, choices }} />
}

/** The reader's own marks: an own book comes with no notes on its world. */
function NotesDrawer({ controller }: Props) {
  const { notesTab } = useText(VarnelReaderHighlightText)
  return (
    <ReaderAnnotationDrawer panels={controller.panels}>
      <div class={panelStyles.panel}>
        <VarnelSheetHeader title={notesTab} />
        <div class={panelStyles.list}>
          <ReaderHighlightNotes reader={controller} />
        </div>
      </div>
    </ReaderAnnotationDrawer>
  )
}

export default pageModule({
  page: PersonalReaderPage,
  controller: (args: PersonalLibraryReaderArgs) => new PersonalLibraryReaderController(args),
})
