import {
  readSanban,
  readShanxiangPlate,
  type QimenSanbanDisplay,
  type QimenShanxiangRequest,
} from '@contracts/qimen/mountain-plate'
import { layMountainPlate, type MountainPlate } from '@/utils/methods/qimen-mountain'
import { qimenLayer } from './layer'

type Variant = QimenShanxiangRequest['variant']
type Building = Omit<QimenShanxiangRequest, 'action' | 'variant'>

interface MountainLayerOptions<Name extends string, Page> {
  name: Name
  /** Some pages serve several schools. */
  variant: Variant | ((page: Page) => Variant)
  /** Null while no plate is wanted. */
  building: (page: Page) => Building | null
}

/** The plate of a building, under a name on the page. It follows what `building` answers. */
export const mountainLayer = <Name extends string, Page>({
  name,
  variant,
  building,
}: MountainLayerOptions<Name, Page>) =>
  qimenLayer({
    name,
    type: 'qimen-shanxiang',
    request(page: Page) {
      const found = building(page)
      const asked = typeof variant === 'function' ? variant(page) : variant
      return found && { action: 'chart', variant: asked, ...found }
    },
    read: (answer): MountainPlate | null =>
      layMountainPlate(readShanxiangPlate(answer, typeof variant === 'string' ? { variant } : {})),
    empty: (): MountainPlate | null => null,
    ownStatus: true,
  })

interface SanbanLayerOptions<Name extends string, Page> {
  name: Name
  variant: Variant
  /** The seat's or the facing's, on the lower, middle or upper layer; null while it isn't wanted. */
  mountain: (page: Page) => { mountain: string; layer: 'di' | 'ren' | 'tian' } | null
}

/** 三般卦 of a mountain. Null on the page also when the server knows none. */
export const sanbanLayer = <Name extends string, Page>({
  name,
  variant,
  mountain,
}: SanbanLayerOptions<Name, Page>) =>
  qimenLayer({
    name,
    type: 'qimen-sanban',
    request(page: Page) {
      const asked = mountain(page)
      return asked?.mountain ? { action: 'display', variant, ...asked } : null
    },
    read: (answer): QimenSanbanDisplay | null => readSanban(answer),
    empty: (): QimenSanbanDisplay | null => null,
    ownStatus: true,
  })
