import { type ReadonlySignal, signal } from '@preact/signals'
import type { ExploreBanner, ExploreBannerPlacement } from '../../api/explore/banners'
import { exploreApi } from '../../api/explore/explore-api'
import type { Latest } from '../../core/latest'
import { find } from '../../core/registry'
import { defaultBanners } from './default-banners'

/** The banners of one section. */
export class ExploreBanners {
  private readonly api = find(exploreApi)
  private readonly banners = signal<readonly ExploreBanner[] | null>(null)
  private readonly isDismissed = signal(false)

  constructor(
    private readonly loads: Latest,
    private readonly placement: ExploreBannerPlacement,
  ) {}

  /** Null until it is known whether there are any. */
  get all(): ReadonlySignal<readonly ExploreBanner[] | null> {
    return this.banners
  }

  /** For sections with room for one, which can be closed. */
  get strip(): ExploreBanner | null {
    return this.isDismissed.value ? null : (this.banners.value?.[0] ?? null)
  }

  dismiss = (): void => {
    this.isDismissed.value = true
  }

  load = async (): Promise<void> => {
    await this.loads.show(this.api.banners(this.placement), ({ items, isVisible }) => {
      const shown = items.length > 0 ? items : defaultBanners(this.placement)
      this.banners.value = isVisible ? shown : []
    })
    if (this.loads.failure.peek()) this.banners.value ??= defaultBanners(this.placement)
  }
}
