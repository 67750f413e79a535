import { pushBack } from '../../platform/haptics'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { useText } from '../../text/use-text'
import { VarnelAction, VarnelActionBar } from '../../ui/bars/varnel-action-bar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { BookshelfHeart } from '../works/bookshelf-heart'
import type { EssayMark } from './essay-session'

interface EssayActionBarProps {
  readonly like: EssayMark
  readonly onLike: () => void
  readonly commentCount: number
  readonly onComments: () => void
  readonly favorite?: EssayMark
  readonly onFavorite?: () => void
  readonly onShare: () => void
}

/** The hand feels that something is kept, or no longer. */
const felt = (change?: () => void) => () => {
  pushBack()
  change?.()
}

/** What a reader can do with an essay. */
export function EssayActionBar({ like, favorite, commentCount, ...on }: EssayActionBarProps) {
  const text = useText(VarnelEssayComponentText)
  const counted = (label: string, count: number) => text.actionWithCount({ label, count })
  return (
    <VarnelActionBar>
      <VarnelAction
        label={counted(like.isOn ? text.liked : text.like, like.count)}
        isOn={like.isOn}
        onTap={felt(on.onLike)}
        data-key="essay-action-like"
      >
        <BookshelfHeart active={like.isOn} size={24} color="currentColor" />
      </VarnelAction>
      <VarnelAction label={counted(text.comment, commentCount)} onTap={on.onComments} data-key="essay-action-comment">
        <VarnelIcon name="comment" size={24} color="currentColor" />
      </VarnelAction>
      {favorite && (
        <VarnelAction
          label={counted(favorite.isOn ? text.favorited : text.favorite, favorite.count)}
          isOn={favorite.isOn}
          onTap={felt(on.onFavorite)}
          data-key="essay-action-favorite"
        >
          <VarnelIcon name="star" state={favorite.isOn ? 'active' : 'defaultState'} size={24} color="currentColor" />
        </VarnelAction>
      )}
      <VarnelAction label={text.share} onTap={on.onShare} data-key="essay-action-share">
        <VarnelIcon name="share" size={24} color="currentColor" />
      </VarnelAction>
    </VarnelActionBar>
  )
}
