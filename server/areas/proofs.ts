import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import type { Area } from '../area'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount, requiredText } from '../request'

/** A document about somebody's rights in a work. */
export interface Proof {
  readonly id: string
  readonly checksum: string
  readonly isUploaded: boolean
}

export const proofsArea: Area = (app, state) => {
  app.post('/api/v1/author/proof-attachments/prepare', async (c) => {
    const account = requiredAccount(c, state)
    const body = await bodyOf(c)
    for (const field of ['file_name', 'content_type']) requiredText(body, field)
    const proof = { id: crypto.randomUUID(), checksum: requiredText(body, 'checksum_sha256'), isUploaded: false }
    state.proofs.set(account, [...state.proofs.of(account), proof])
    return c.json({ attachment_ref_id: proof.id }, 201)
  })

  app.put('/api/v1/author/proof-attachments/:id/content', async (c) => {
    const account = requiredAccount(c, state)
    const proofs = state.proofs.of(account)
    const proof = proofs.find(({ id }) => id === c.req.param('id'))
    if (!proof) throw new Refusal(404, 'not_found')
    const checksum = bytesToHex(sha256(new Uint8Array(await c.req.arrayBuffer())))
    if (checksum !== proof.checksum) throw new Refusal(400, 'invalid_value', { field: 'content' })
    state.proofs.set(
      account,
      proofs.map((other) => (other === proof ? { ...proof, isUploaded: true } : other)),
    )
    return c.json({ status: 'uploaded' })
  })
}
