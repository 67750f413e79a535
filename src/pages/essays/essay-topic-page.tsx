import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { EssayListCard, essayList, sampleEssay } from '../../common/essays/essay-list'
import { essaySession } from '../../common/essays/essay-session'
import { ListBody } from '../../common/lists/list-body'
import type { EssayTopicArgs } from '../../common/route-arguments/essay-routes'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'
import styles from './essay-topic-page.module.css'

/** The essays on one topic. */
class EssayTopicController extends PageController {
  readonly list

  constructor(private readonly args: EssayTopicArgs) {
    super()
    this.list = essayList(this, (cursor) => find(readerEssayApi).topicEssays(args.topicKey, cursor))
    this.watch(
      () => this.list.first.value,
      (answer) => answer && find(essaySession).noteTopicCount(answer.topic, answer.essayCount),
    )
  }

  /** As the server writes it, once that is known. */
  get name(): string {
    return this.list.first.value?.topic.displayName || this.args.topicName || this.args.topicKey
  }
}

function EssayTopicPage({ controller }: PageProps<EssayTopicController>) {
  const text = useText(VarnelEssaysPageText)
  const { topic } = useText(VarnelEssayComponentText)
  const { list, name } = controller
  const answer = list.first.value
  return (
    <VarnelPage title={text.topicTitle} backLabel={text.back} gap={24}>
      <header class={styles.header}>
        <h2 class={styles.name} dir="auto">
          {topic({ name })}
        </h2>
        <p class={styles.count}>{answer && text.topicEssayCount({ count: answer.essayCount })}</p>
      </header>
      <div>
        <ListBody
          list={list}
          gap={12}
          sample={sampleEssay}
          text={{ ...text, loadFailed: text.topicLoadFailed }}
          empty={{ drawing: 'letter', title: text.topicEmpty }}
          row={(essay) => <EssayListCard key={essay.essayId} essay={essay} />}
        />
      </div>
    </VarnelPage>
  )
}

export default pageModule({
  page: EssayTopicPage,
  controller: (args: EssayTopicArgs) => new EssayTopicController(args),
})
