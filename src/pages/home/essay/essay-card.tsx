import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import type { ReaderEssay } from '../../../api/essays/essay'
import { EssayActionBar } from '../../../common/essays/essay-action-bar'
import { EssayNetworkImage } from '../../../common/essays/essay-network-image'
import { essaySession } from '../../../common/essays/essay-session'
import { openUserHomeCallback } from '../../../common/users/open-user-home'
import { find } from '../../../core/registry'
import { textScale } from '../../../platform/screen'
import { inSpareFrame } from '../../../platform/spare-frames'
import { useReaderPageKeys } from '../../../reader/engine/body/page-keys'
import { PagerView } from '../../../reader/engine/body/pager-view'
import { ReaderPager } from '../../../reader/engine/body/reader-pager'
import { ReaderPagedText } from '../../../reader/engine/page/paged-text'
import { appReaderProperties } from '../../../reader/look/reader-palette'
import { VarnelFormat } from '../../../text/format'
import { VarnelEssayComponentText } from '../../../text/groups/components/essay-text'
import { VarnelUserHomePageText } from '../../../text/groups/users/user-home-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelWebDeferredFonts } from '../../../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { HomeActions } from '../actions/home-actions'
import { useSidewaysTurns } from '../feed/use-sideways-turns'
import styles from './essay-card.module.css'
import { type EssayPage, type EssayRoom, layOutEssay } from './essay-pages'

interface EssayCardProps {
  readonly essay: ReaderEssay
  readonly actions: HomeActions
  /** Ends when no finger moves the cards. */
  readonly rest: () => Promise<void>
}

const nothing = () => {}

/** An essay in the feed, to be leafed through sideways. */
export function EssayCard({ essay, actions, rest }: EssayCardProps) {
  const session = find(essaySession)
  const root = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const pager = useMemo(() => new ReaderPager(), [essay.essayId])
  const [room, setRoom] = useState<EssayRoom | null>(null)
  // Letters that have come since make other lines.
  const letters = VarnelWebDeferredFonts.arrivals.value
  const [pages, setPages] = useState<readonly EssayPage[]>([])

  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = stage.current!
      setRoom({ width, height, textScale: textScale.peek() })
    })
    observer.observe(stage.current!)
    const tag = VarnelTypographyState.locale.peek().tag
    void VarnelWebDeferredFonts.ensureForLocaleTag(tag, `${essay.title ?? ''}${essay.plainText}`)
    return () => observer.disconnect()
  }, [essay])
  useLayoutEffect(() => {
    if (!room) return
    // Laid out anew, the pages in view stay until their successors are there.
    const show = (next: readonly EssayPage[], areAll: boolean) =>
      setPages((shown) => (areAll || shown.length === 0 ? next : shown))
    let stop = () => {}
    const callOff = inSpareFrame(() => {
      stop = layOutEssay(essay, room, { show, rest })
    })
    return () => {
      callOff()
      stop()
    }
  }, [essay, room, letters, rest])
  useLayoutEffect(() => {
    if (pages.length > 0 && pager.index.peek() >= pages.length) pager.jumpTo(pages.length - 1)
  }, [pages, pager])

  const direction = VarnelTypographyState.locale.value.direction
  const turns = useMemo(() => {
    const turn = (step: 1 | -1) => {
      const index = pager.index.peek() + step
      if (index >= 0 && index < pages.length) void pager.turnTo(index)
    }
    return { onPreviousPage: () => turn(-1), onNextPage: () => turn(1) }
  }, [pager, pages])
  useReaderPageKeys(stage, direction, turns)
  useSidewaysTurns(root, pager, { direction, ...turns })

  const pageAt = useCallback((index: number) => pages[index] ?? null, [pages])
  const draw = useCallback(
    (page: EssayPage | null) => <EssayScreen essay={essay} page={page} actions={actions} />,
    [essay, actions],
  )
  const like = { isOn: essay.liked, count: essay.likeCount }
  return (
    <div ref={root} class={styles.page} style={appReaderProperties}>
      <article class={styles.card} data-key={`home-essay-${essay.essayId}`}>
        <div ref={stage} class={styles.stage}>
          <PagerView
            pager={pager}
            pageCount={pages.length}
            isVertical={false}
            turnsByFinger={false}
            direction={direction}
            pageAt={pageAt}
            drawSlot={draw}
            wholeOf={() => essay.essayId}
            onPageChanged={nothing}
            onPreviousPage={nothing}
            onNextPage={nothing}
          />
        </div>
        <div class={styles.dots} style={{ '--count': pages.length }} aria-hidden="true">
          {pages.length > 1 && pages.map((_, index) => <span key={index} data-current={index === pager.index.value} />)}
        </div>
      </article>
      <div class={styles.bar}>
        <EssayActionBar
          like={session.like(essay.essayId, like)}
          onLike={() => actions.likeEssay(essay)}
          commentCount={session.commentCount(essay.essayId, essay.commentCount)}
          onComments={() => actions.openEssay(essay, { openComments: true })}
          onShare={() => actions.shareEssay(essay)}
        />
      </div>
    </div>
  )
}

function EssayScreen({ essay, page, actions }: Omit<EssayCardProps, 'rest'> & { readonly page: EssayPage | null }) {
  const text = useText(VarnelEssayComponentText)
  if (!page) return <div class={styles.coming} />
  const { image } = page
  return (
    <div class={styles.screen}>
      {page.isFirst && <Author essay={essay} />}
      {page.isFirst && essay.title && (
        <h2 class={styles.title} dir="auto">
          {essay.title}
        </h2>
      )}
      {page.text && (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the comments in the bar lead to the essay as well.
        // biome-ignore lint/a11y/noStaticElementInteractions: the words are text first, and read out as such.
        <div class={image ? undefined : styles.words} onClick={() => actions.openEssay(essay)}>
          <ReaderPagedText page={page.text} annotations={[]} footnotes={[]} />
        </div>
      )}
      {image && (
        <VarnelPressable
          class={styles.image}
          pressedScale={0.99}
          onTap={() => actions.openEssayImage(essay, image)}
          aria-label={text.imageSemanticLabel}
        >
          <EssayNetworkImage imageId={image.imageId} />
        </VarnelPressable>
      )}
    </div>
  )
}

function Author({ essay }: Pick<EssayCardProps, 'essay'>) {
  const text = useText(VarnelEssayComponentText)
  const people = useText(VarnelUserHomePageText)
  const { userId, displayName, avatarUrl } = essay.author
  const date = essay.firstPublishedAt ?? essay.createdAt
  return (
    <VarnelPressable
      class={styles.author}
      onTap={openUserHomeCallback(userId) ?? nothing}
      aria-label={people.openSemanticLabel({ name: displayName })}
    >
      <VarnelAvatar name={displayName} imageUrl={avatarUrl} size={32} />
      <span class={styles.names}>
        <span class={styles.name}>{displayName}</span>
        <span class={styles.meta}>
          {[text.kindLabel, date && VarnelFormat.relativeTime(date)].filter(Boolean).join(' · ')}
        </span>
      </span>
    </VarnelPressable>
  )
}
