const icons: Record<string, string> = {
  bazi: 'bazi',
  yinqimen: 'qimen',
  yangqimen: 'qimen-chuantong',
  ziwei: 'ziwei',
  daliuren: 'liuren',
  jinkouque: 'jinkue',
  meihua: 'meihua',
  liuyao: 'liuyao',
  xiaoliuren: 'qiazhi',
}

/** The icon of the method that a post's category is about, for posts without a picture. */
export const categoryIcon = (category: string): string =>
  (Object.hasOwn(icons, category) && icons[category]) || 'notes'
