/*
 * Opens the real comment sheet against a running server, for one of four scenes that differ in
 * account and in paragraph or chapter. It first registers fresh storage and a client, signs in
 * unless the scene is a guest's, then asks for the work and builds the stores that the sheet
 * shows.
 */
import { authApi } from '../../api/auth/auth-api'
import { saveAuthTokenFrom } from '../../api/auth/auth-token'
import { readerParagraphCommentApi } from '../../api/comments/reader-paragraph-comment-api'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { ReaderChapterCommentStore } from '../../common/comments/reader-chapter-comment-store'
import { ReaderParagraphCommentSheet } from '../../common/comments/reader-paragraph-comment-sheet'
import { ReaderWorkReviewSession } from '../../common/comments/reader-work-review-session'
import { AppEnvironment, buildEnvironment } from '../../core/environment'
import { find, provide } from '../../core/registry'
import { LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { memoryDevice } from '../../core/storage/memory-device'
import { PageController } from '../../navigation/page-controller'
import { HttpUtil, httpUtil } from '../../net/http-util'

/** Who looks at which comments. */
export const liveScenes = {
  paragraph: { account: 'reader', isChapter: false },
  'another reader': { account: 'empty', isChapter: false },
  chapter: { account: 'reader', isChapter: true },
  guest: { account: null, isChapter: true },
} as const

/** A reader's device, or a guest's, in front of the server that stands behind this page. */
async function connect(account: string | null): Promise<void> {
  // Storage lives in memory, so a scene doesn't take up the session that an earlier one left.
  const storage = provide(localStorageService, await LocalStorageService.open(memoryDevice(), 'gallery'))
  const baseUrl = AppEnvironment.source(buildEnvironment)
  // These read the storage when they are called. The client is made before the login, and still
  // finds the token that the login saves afterwards.
  const session = {
    tokenProvider: () => storage.accessToken,
    hasSessionProvider: () => storage.hasUsableSession,
    sessionIdentityProvider: () => storage.sessionIdentity,
  }
  provide(httpUtil, new HttpUtil({}, { baseUrl, ...session }))
  // A guest stops here with the client in place and no token saved.
  if (account === null) return
  const credentials = { identifier: `${account}@varnel.example`, password: 'paper-and-ink' }
  saveAuthTokenFrom(storage, await find(authApi).login(credentials))
}

/** The comments on the first chapter of a work of the library. */
export async function openLiveComments(scene: keyof typeof liveScenes): Promise<void> {
  const { account, isChapter } = liveScenes[scene]
  await connect(account)
  const { workId, defaultStartChapterId } = await find(readerWorkApi).workDetail('lamp-river').ask()
  const chapterId = defaultStartChapterId ?? ''
  const page = new PageController()
  const store = new ReaderChapterCommentStore(page)
  if (!isChapter) {
    // The sheet needs a paragraph that has comments, so the first of the hot ones lends its
    // paragraph id and index. With no comment there is no place to open.
    const [comment] = await find(readerParagraphCommentApi).paragraphComments(workId, chapterId, 'hot').ask()
    if (!comment) return
    const { paragraphId, paragraphIndex } = comment
    // Sample text in place of the paragraph's own; repeating it four times makes it long.
    const paragraphBody = 'The lamp on the river went out, and nobody spoke for a while. '.repeat(4)
    const place = { workId, chapterId, paragraphId, paragraphIndex, paragraphBody, knownCount: 0, sourceVersion: 1 }
    await ReaderParagraphCommentSheet.show(store.ofParagraph(place))
  } else {
    const session = new ReaderWorkReviewSession(page, workId)
    // Writing and editing reviews lead to other pages in the app, so here the callbacks do
    // nothing.
    const nothing = () => {}
    const reviews = { session, onWrite: nothing, onEdit: nothing, onEditSubmission: nothing }
    await ReaderParagraphCommentSheet.show(store.of({ workId, chapterId, sourceVersion: 1 }), { reviews })
  }
  // Comes after the awaited sheet, because the store and the review session are built on this page
  // controller.
  page.close()
}
