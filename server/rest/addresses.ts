import type { Database } from 'better-sqlite3'
import type { AddressAnswer, AddressCalls, AddressFields, AddressInput } from '../../contracts/shop/order.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { filledIn, textIn } from '../frame/fields.ts'
import { changeRow, insertRow } from '../frame/rows.ts'

/** Where goods are sent. Orders keep a copy, so whatever happens here harms none. */

const mostAddresses = 50

type AddressRow = Omit<AddressAnswer, 'is_default'> & { is_default: 0 | 1 }

const addresses = (db: Database, userId: number) =>
  db
    .prepare(
      `SELECT id, name, phone, province, city, district, detail, is_default FROM addresses
       WHERE user_id = ? ORDER BY is_default DESC, id DESC`,
    )
    .all(userId) as AddressRow[]

export const addressOf = (db: Database, userId: number, id: number): AddressFields | undefined => {
  const found = addresses(db, userId).find((address) => address.id === id)
  if (!found) return undefined
  const { name, phone, province, city, district, detail } = found
  return { name, phone, province, city, district, detail }
}

const fieldsIn = ({ body }: Call<never, AddressInput>): AddressInput => ({
  name: filledIn(body, 'name', '收货人', 50),
  phone: filledIn(body, 'phone', '手机号', 50),
  province: filledIn(body, 'province', '省份', 50),
  city: filledIn(body, 'city', '城市', 50),
  district: textIn(body, 'district', '区县', 50) ?? '',
  detail: filledIn(body, 'detail', '详细地址', 200),
  isDefault: Boolean(body.isDefault),
})

const setDefault = (db: Database, userId: number, id: number) =>
  db.prepare('UPDATE addresses SET is_default = (id = ?) WHERE user_id = ?').run(id, userId)

function addAddress(call: Call<never, AddressInput>): { id: number } {
  const { db, now } = call
  const { id: userId } = call.user()
  const { isDefault, ...fields } = fieldsIn(call)
  return db.transaction(() => {
    const known = addresses(db, userId)
    // The answer to an earlier try may have got lost.
    const same = known.find((each) =>
      Object.entries(fields).every(([name, value]) => each[name as keyof AddressFields] === value),
    )
    if (!same && known.length >= mostAddresses) throw new Refusal(`最多保存${mostAddresses}个地址`)
    const id = same?.id ?? insertRow(db, 'addresses', { ...fields, user_id: userId, created_at: now() })
    if (isDefault) setDefault(db, userId, id)
    return { id }
  })()
}

const unknown = () => new Refusal('收货地址不存在，请重新选择', 404)

function updateAddress(call: Call<'addressId', AddressInput>): null {
  const { db } = call
  const { id: userId } = call.user()
  const id = Number(call.params.addressId)
  const { isDefault, ...fields } = fieldsIn(call)
  db.transaction(() => {
    if (!addressOf(db, userId, id)) throw unknown()
    changeRow(db, 'addresses', id, { ...fields, is_default: isDefault ? 1 : 0 })
    if (isDefault) setDefault(db, userId, id)
  })()
  return null
}

function deleteAddress({ db, user, params }: Call<'addressId'>): null {
  const { changes } = db
    .prepare('DELETE FROM addresses WHERE id = ? AND user_id = ?')
    .run(Number(params.addressId), user().id)
  if (!changes) throw unknown()
  return null
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  const hasDefault = db.prepare('SELECT 1 FROM addresses WHERE user_id = ? AND is_default = 1').get(toUserId)
  if (hasDefault) db.prepare('UPDATE addresses SET is_default = 0 WHERE user_id = ?').run(fromUserId)
  db.prepare('UPDATE addresses SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = answers<AddressCalls>('order', {
  getAddressList: ({ db, user }) => ({
    list: addresses(db, user().id).map((row): AddressAnswer => ({
      ...row,
      is_default: row.is_default === 1,
    })),
  }),
  addAddress,
  updateAddress,
  deleteAddress,
})
