/*
 * Opens a work's page by its id, either as a route of its own or inside a tall sheet. The sheet
 * builds the page itself: it takes the page's code, makes a controller tied to the sheet's life,
 * and puts the rendered page into a signal that the sheet's content reads. Until then the content
 * shows a spinner, or a retry when the code can't be had.
 */
import { signal } from '@preact/signals'
import { type ComponentChildren, h } from 'preact'
import { bringPage, type PageTrouble } from '../../navigation/bring-page'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { BookDetailArguments, type KnownWork } from '../route-arguments/works-routes'
import styles from './book-detail-presenter.module.css'

const route = '/book-detail'

type Code = Awaited<ReturnType<typeof navigator.codeOf<typeof route>>>
let code: Code | null = null

/** The two ways to a work's page. Both end when the reader closes it. */
export const BookDetailPresenter = {
  openPage: (workId: string, known?: KnownWork): Promise<unknown> =>
    navigator.push(route, new BookDetailArguments(workId, false, known)),

  /** Fetches the page's code, so that the next sheet has its content from the first frame on. */
  async prepareSheet(): Promise<void> {
    // A failure isn't thrown to the caller: it leaves null here, and openSheet then fetches the
    // code itself.
    code = await navigator.codeOf(route).catch(() => null)
  },

  /** The same page in a tall sheet, for who only wants to look at it in passing. */
  openSheet(workId: string, known?: KnownWork): Promise<unknown> {
    const life = new PageController()
    const content = signal<(() => ComponentChildren) | null>(null)
    const trouble = signal<PageTrouble | null>(null)
    const mount = ({ page, controller: make }: Code['default']) => {
      // The reader may close the sheet while the code is still on its way; a controller made after
      // that would belong to a sheet that is gone.
      if (life.isClosed) return
      const controller = make(new BookDetailArguments(workId, true, known))
      life.onClose(() => controller.close())
      content.value = () => h(page, { controller })
      controller.markShown()
    }
    // With the code at hand, content is set before the sheet is shown, so no spinner appears.
    if (code) mount(code.default)
    else void bringPage(trouble, () => navigator.codeOf(route), mount)
    // Reading both signals here draws the content again when either changes; trouble goes before a
    // page.
    const Content = () => (trouble.value ? <Unreachable {...trouble.value} /> : (content.value?.() ?? <Coming />))
    return VarnelSheet.showAsRoute(Content, {
      controller: life,
      height: 'calc(100dvh - var(--safe-top) - 56px)',
      padding: '0',
      bottomSafeArea: false,
    })
  },
}

function Unreachable({ retry }: PageTrouble) {
  const { connectionFailed } = useText(VarnelErrorText)
  const text = useText(VarnelHomeBookDetailText)
  return <VarnelPageState title={connectionFailed} action={{ label: text.retry, onPress: retry }} />
}

const Coming = () => (
  <div class={styles.coming}>
    <VarnelSpinner size={24} />
  </div>
)
