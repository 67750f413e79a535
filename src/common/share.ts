import { Behavior } from '../core/behavior'
import { developerLog } from '../core/developer-log'
import { asFailure } from '../platform/failure'
import { share } from '../platform/share'
import { VarnelReaderHighlightText } from '../text/groups/reader/highlight-text'
import { textNow } from '../text/use-text'
import { VarnelToast } from '../ui/toast/varnel-toast'

/** False when the device refused; whoever dismissed the choice has been asked all the same. */
async function offer(source: string, title: string, lines: readonly string[]): Promise<boolean> {
  try {
    const text = lines.filter((line) => line !== '').join('\n')
    const way = await share({ title: title || undefined, text })
    if (way === 'copied') VarnelToast.show(textNow(VarnelReaderHighlightText).copied)
    return true
  } catch (thrown) {
    developerLog(source, '系统分享失败', asFailure(thrown))
    return false
  }
}

interface SharedWork {
  readonly workId: string
  readonly title: string
  readonly author: string
  readonly summary: string
}

export async function shareWork({ workId, title, author, summary }: SharedWork): Promise<void> {
  if (await offer('shareWork', title, [title, author, summary])) {
    Behavior.track('share', { workId, properties: { target_type: 'work' } })
  }
}

interface SharedEssay {
  readonly title: string
  readonly authorName: string
  readonly plainText: string
}

const excerptLength = 80

export async function shareEssay({ title, authorName, plainText }: SharedEssay): Promise<void> {
  const excerpt = plainText.length > excerptLength ? `${plainText.slice(0, excerptLength)}…` : plainText
  await offer('shareEssay', title, [title, authorName, excerpt])
}
