import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelReadingPreferencesPageText } from '../../text/groups/profile/reading-preferences-text'
import { useText } from '../../text/use-text'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { PersonalizationGroup } from './privacy/personalization-group'
import { ReadingPreferencesController } from './reading-preferences-controller'
import styles from './reading-preferences-page.module.css'

type Props = PageProps<ReadingPreferencesController>

function ReadingPreferencesPage({ controller }: Props) {
  const text = useText(VarnelReadingPreferencesPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelReadingPreferencesPageText)
  if (controller.hasFailed.value) {
    const retry = { label: text.retry, onPress: () => void controller.load() }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  if (!controller.profile.value) return <PageSkeleton />
  return (
    <>
      <PersonalizationGroup
        choice={controller.personalization}
        title={text.personalizationTitle}
        subtitle={text.personalizationSubtitle}
      />
      {controller.saveFailed.value && (
        <p class={styles.error} role="alert">
          {text.saveFailed}
        </p>
      )}
      <Likes controller={controller} />
      <Dislikes controller={controller} />
      <Inferred controller={controller} />
    </>
  )
}

function Likes({ controller }: Props) {
  const text = useText(VarnelReadingPreferencesPageText)
  const others = controller.otherLikes.value
  const groups = [
    ...(controller.interests.value?.groups ?? []),
    ...(others.length > 0 ? [{ groupKey: 'others', label: text.likesOther, options: others }] : []),
  ]
  return (
    <div>
      <VarnelSettingGroup title={text.likesTitle}>
        {groups.map(({ groupKey, label, options }) => (
          <Tags
            key={groupKey}
            label={label}
            tags={options}
            isOn={controller.isLiked}
            onTap={controller.toggleLike}
            kind="like"
          />
        ))}
      </VarnelSettingGroup>
      <p class={styles.hint}>{text.likesHint}</p>
    </div>
  )
}

function Dislikes({ controller }: Props) {
  const text = useText(VarnelReadingPreferencesPageText)
  const dislikes = controller.dislikes.value
  if (dislikes.length === 0) return null
  return (
    <div>
      <VarnelSettingGroup title={text.dislikesTitle}>
        <Tags tags={dislikes} isOn={controller.isDisliked} onTap={controller.toggleDislike} kind="dislike" />
      </VarnelSettingGroup>
      <p class={styles.hint}>{text.dislikesHint}</p>
    </div>
  )
}

function Inferred({ controller }: Props) {
  const text = useText(VarnelReadingPreferencesPageText)
  const isOn = controller.personalization.setting.value.value?.personalizationEnabled ?? false
  const tags = controller.profile.value?.inferred ?? []
  const tagOf = (key: string) => tags.find((tag) => tag.key === key)!
  if (!isOn || tags.length === 0) {
    return (
      <VarnelSettingGroup title={text.inferredTitle}>
        <p class={styles.note}>{isOn ? text.inferredEmpty : text.inferredOff}</p>
      </VarnelSettingGroup>
    )
  }
  return (
    <div>
      <VarnelSettingGroup title={text.inferredTitle}>
        <Tags
          tags={tags}
          isOn={(key) => !controller.isMuted(tagOf(key))}
          onTap={(key) => controller.toggleMuted(tagOf(key))}
          kind="inferred"
        />
      </VarnelSettingGroup>
      <p class={styles.hint}>{text.inferredHint}</p>
    </div>
  )
}

interface TagsProps {
  readonly label?: string
  readonly tags: readonly { readonly key: string; readonly label: string }[]
  readonly isOn: (key: string) => boolean
  readonly onTap: (key: string) => Promise<void>
  readonly kind: 'like' | 'dislike' | 'inferred'
}

const Tags = ({ label, tags, isOn, onTap, kind }: TagsProps) => (
  <div class={styles.block}>
    {label && <p class={styles.label}>{label}</p>}
    <div class={styles.tags}>
      {tags.map((tag) => (
        <VarnelTag
          key={tag.key}
          label={tag.label}
          selected={isOn(tag.key)}
          onTap={() => void onTap(tag.key)}
          data-key={`reading-preference-${kind}-${tag.key}`}
        />
      ))}
    </div>
  </div>
)

const PageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.skeleton}>
      <VarnelSkeleton height={72} radius="var(--radius-lg)" />
      <VarnelSkeleton height={320} radius="var(--radius-lg)" />
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: ReadingPreferencesPage, controller: () => new ReadingPreferencesController() })
