import type { ComponentChildren } from 'preact'
import { type VarnelAvatarTile, VarnelCollectionAvatar } from '../../ui/covers/varnel-collection-avatar'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelListRow } from '../../ui/layout/varnel-list-row'

/** A work of a booklist, as far as small pictures of the list show it. */
export interface VarnelBooklistCover {
  readonly coverUrl: string | null
  /** Gives the colour of a work without a picture. */
  readonly sourceLocale: string | null
}

export const coverColors = ({ sourceLocale }: VarnelBooklistCover) => {
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  return language && VarnelSupportedLanguage.colors(language)
}

export const avatarTiles = (covers: readonly VarnelBooklistCover[]): readonly VarnelAvatarTile[] =>
  covers.slice(0, 4).map((cover) => ({ imageUrl: cover.coverUrl, color: coverColors(cover)?.tint }))

interface VarnelCollectionRowProps {
  readonly title: string
  readonly covers: readonly VarnelBooklistCover[]
  readonly avatarUrl?: string | null
  readonly subtitle: string
  readonly meta?: string
  /** Such as the place in a ranking. */
  readonly leading?: ComponentChildren
  readonly onTap: () => void
  readonly 'data-key'?: string
}

/** A booklist in a list of booklists. */
export const VarnelCollectionRow = ({ title, covers, avatarUrl, meta, leading, ...row }: VarnelCollectionRowProps) => (
  <VarnelListRow
    {...row}
    title={title}
    caption={meta}
    prefix={leading}
    leading={<VarnelCollectionAvatar name={title} tiles={avatarTiles(covers)} imageUrl={avatarUrl} size={56} />}
  />
)
