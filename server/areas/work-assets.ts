import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { Area } from '../area'
import { imageSize } from '../image-size'
import { assetPath } from '../manuscripts'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText } from '../request'

const kinds = ['work_cover', 'chapter_header', 'chapter_body']

/** Pictures that authors send for their works. One without a size is no picture, and refused. */
export const workAssetsArea: Area = (app, state) => {
  const { assets } = state.manuscripts

  app.post('/api/v1/author/work-assets/prepare', async (c) => {
    const { userId } = requiredAccount(c, state)
    const body = await bodyOf(c)
    const [kind, type] = [requiredText(body, 'asset_type'), requiredText(body, 'content_type')]
    if (!kinds.includes(kind) || !/^image\/(jpeg|png|webp)$/.test(type)) throw new Refusal(400, 'invalid_value')
    const id = crypto.randomUUID()
    assets.set(id, { id, userId, kind, type, checksum: requiredText(body, 'checksum_sha256'), bytes: null })
    return c.json({ asset_id: id }, 201)
  })

  app.put('/api/v1/author/work-assets/:id/content', async (c) => {
    const { userId } = requiredAccount(c, state)
    const asset = assets.get(c.req.param('id'))
    if (asset?.userId !== userId) throw new Refusal(404, 'work_asset_not_found')
    const bytes = new Uint8Array(await c.req.arrayBuffer())
    if (bytesToHex(sha256(bytes)) !== asset.checksum) throw new Refusal(400, 'invalid_value', { field: 'content' })
    assets.set(asset.id, { ...asset, bytes })
    return c.body(null, 204)
  })

  app.get('/api/v1/author/work-assets/:id', (c) => {
    const { userId } = requiredAccount(c, state)
    const asset = assets.get(c.req.param('id'))
    if (asset?.userId !== userId) throw new Refusal(404, 'work_asset_not_found')
    const { id, bytes, checksum, kind } = asset
    return c.json({
      asset_id: id,
      status: bytes ? (imageSize(bytes) ? 'uploaded' : 'rejected') : 'prepared',
      reference: kind === 'chapter_body' ? `varnel-epub:${checksum}` : null,
      public_url: bytes ? `${new URL(c.req.url).origin}${assetPath}${id}` : null,
    })
  })

  app.get(`${assetPath}:id`, (c) => {
    const asset = assets.get(c.req.param('id'))
    if (!asset?.bytes) throw new Refusal(404, 'not_found')
    return c.body(asset.bytes, 200, { 'content-type': asset.type })
  })
}
