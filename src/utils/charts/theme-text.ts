/** Charts come with the colours of their signs. Black ones take the text colour of themes that aren't white. */

const black = /^(#000|#000000|black|rgb\(\s*0\s*,\s*0\s*,\s*0\s*\))$/i

export const themeTextColor = <Color extends string | null | undefined>(color: Color): Color | string =>
  color && black.test(color.trim()) ? `var(--ac-text, ${color})` : color

interface Coloured {
  color?: string | null
}

export const themeTextStyle = <Style extends Coloured | null | undefined>(style: Style): Style =>
  style?.color ? { ...style, color: themeTextColor(style.color) } : style

export interface ColouredPalace {
  stemSkyList?: readonly Coloured[]
  stemEarthList?: readonly Coloured[]
  doorStyle?: Coloured | null
}

/** Nothing calls it yet. */
export const themePalaces = <Palace extends ColouredPalace>(
  chart: { palaces?: readonly Palace[] | null } | null | undefined,
): Palace[] =>
  (chart?.palaces ?? []).map((palace) => ({
    ...palace,
    stemSkyList: palace.stemSkyList?.map(themeTextStyle),
    stemEarthList: palace.stemEarthList?.map(themeTextStyle),
    doorStyle: themeTextStyle(palace.doorStyle),
  }))
