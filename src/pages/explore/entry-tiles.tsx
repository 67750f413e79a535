import type { Ref } from 'preact'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import styles from './entry-tiles.module.css'
import type { FindBooksController } from './find-books-controller'
import { FittedLabel } from './fitted-label'

interface EntryTilesProps {
  readonly controller: FindBooksController
  readonly row: Ref<HTMLDivElement>
}

/** The four ways to a book that need no search. */
export function EntryTiles({ controller, row }: EntryTilesProps) {
  const text = useText(VarnelExplorePageText)
  const entries = [
    {
      id: 'ai-booklist',
      label: text.aiBooklistEntry,
      icon: 'sparkle',
      colors: '#463e34, #1a1714',
      onTap: controller.openAiBooklist,
    },
    {
      id: 'daily',
      label: text.dailyRecommendationTitle,
      icon: 'star',
      colors: '#d97742, #8e3f16',
      onTap: controller.openDaily,
    },
    {
      id: 'ranking',
      label: text.recommendationCardTitle('ranking'),
      icon: 'flame',
      colors: '#9c9182, #463e34',
      onTap: controller.openRankings,
    },
    {
      id: 'booklist-library',
      label: text.recommendationCardTitle('booklistLibrary'),
      icon: 'library',
      colors: '#f0a972, #b85a28',
      onTap: controller.openBooklistLibrary,
    },
  ] as const
  return (
    <div ref={row} class={styles.row}>
      {entries.map(({ id, label, icon, colors, onTap }) => (
        <VarnelPressable
          key={id}
          class={styles.tile}
          style={{ '--colors': colors }}
          onTap={onTap}
          data-key={`explore-entry-${id}`}
        >
          <VarnelIcon name={icon} size={24} color="currentColor" />
          <FittedLabel label={label} size={12} />
        </VarnelPressable>
      ))}
    </div>
  )
}
