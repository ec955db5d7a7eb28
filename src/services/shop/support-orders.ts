import { number, record, text, type JsonRecord } from '@contracts/read'
import { placeNames, type AddressFields } from '@contracts/shop/order'
import { storedList } from '@/utils/storage/stored-list'

/**
 * What somebody has supported. Crowdfunding has no server and takes no money: the orders stay on the device, where the
 * page that ships them finds them as well.
 */

export interface SupportAddress {
  name: string
  phone: string
  provinceName: string
  cityName: string
  countyName: string
  detailInfo: string
  postalCode: string
}

export interface SupportOrder {
  id: string
  projectId: string
  tierId: string
  tierTitle: string
  /** Yuan. */
  price: number
  address: SupportAddress | null
  phone: string
  remark: string
  status: string
  statusText: string
  /** What its sender wrote, such as the number of the parcel. */
  expressNo: string
  /** ISO 8601, "" when unknown. */
  createTime: string
}

export const readSupportAddress = (raw: JsonRecord): SupportAddress => ({
  name: text(raw, 'name', ''),
  phone: text(raw, 'phone', ''),
  provinceName: text(raw, 'provinceName', ''),
  cityName: text(raw, 'cityName', ''),
  countyName: text(raw, 'countyName', ''),
  detailInfo: text(raw, 'detailInfo', ''),
  postalCode: text(raw, 'postalCode', ''),
})

function readSupportOrder(raw: JsonRecord, index: number): SupportOrder {
  const address = record(raw, 'address', undefined)
  return {
    ...raw,
    id: text(raw, 'id', '') || `s${index}`,
    projectId: text(raw, 'projectId', ''),
    tierId: text(raw, 'tierId', ''),
    tierTitle: text(raw, 'tierTitle', ''),
    price: number(raw, 'price', 0),
    address: address ? readSupportAddress(address) : null,
    phone: text(raw, 'phone', ''),
    remark: text(raw, 'remark', ''),
    status: text(raw, 'status', '') || 'paid',
    statusText: text(raw, 'statusText', ''),
    expressNo: text(raw, 'expressNo', ''),
    createTime: text(raw, 'createTime', ''),
  }
}

export const supportOrders = storedList('crowdfunding_orders', readSupportOrder)

/** What the address form fills in, and the other way round. */
export const supportAddressOf = (form: AddressFields): SupportAddress => ({
  name: form.name.trim(),
  phone: form.phone.trim(),
  provinceName: form.province,
  cityName: form.city,
  countyName: form.district,
  detailInfo: form.detail.trim(),
  postalCode: '',
})

export const addressFieldsOf = (address: SupportAddress): AddressFields => ({
  name: address.name,
  phone: address.phone,
  province: address.provinceName,
  city: address.cityName,
  district: address.countyName,
  detail: address.detailInfo,
})

export const supportAddressText = (address: SupportAddress): string =>
  placeNames(addressFieldsOf(address)).join('')
