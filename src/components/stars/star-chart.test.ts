import {
  readAstrologyChart,
  readAstrologyChartRequest,
  readAstrologyCompareResult,
  type AstrologyChart,
} from '@contracts/astrology'
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { castChart } from '../../../server/methods/astrology/cast'
import { starsOfChart, starsOfPair } from './shown-stars'
import StarChart from './star-chart.vue'

// The server looks its chart types up in a folder, and pages have none.
vi.mock('../../../server/frame/modules.ts', () => {
  const types = import.meta.glob('../../../server/methods/astrology/types/*.ts', { eager: true })
  const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1, -3)
  return { loadModules: () => Object.entries(types).map(([path, type]) => [nameOf(path), type]) }
})

const place = { latitude: '23.0218', longitude: '113.1219', timezone: 'Asia/Shanghai', placeLabel: '佛山市' }
const birth = { ...place, date: '1990-06-15', time: '12:00' }
const target = {
  date: '2026-01-01',
  time: '09:30',
  latitude: '31.23',
  longitude: '121.47',
  timezone: 'Asia/Shanghai',
}

const chartOf = (chartType: string): AstrologyChart => {
  const request = { ...birth, chartType, target: { ...target, placeLabel: '上海市' } }
  return readAstrologyChart(JSON.parse(JSON.stringify(castChart(readAstrologyChartRequest(request)))))
}

const shown = (chartType: string) => mount(StarChart, { props: { stars: starsOfChart(chartOf(chartType)) } })

test('a return stands above its own moment and place, not above the birth', () => {
  const captions = shown('solar-return').get('.star-captions').text()
  expect(captions).toMatch(/日返盘\s*2026年6月15日 .*上海市/)
  expect(captions).not.toContain('1990')
})

test('progressions lie around the birth under their own name, joined by the lines between both', () => {
  const chart = chartOf('secondary')
  const page = mount(StarChart, { props: { stars: starsOfChart(chart) } })
  expect(page.get('.star-captions').text()).toMatch(/本命盘.*1990年6月15日 12:00.*次限盘/s)
  const lines = page.findAll('.star-wheel [data-aspect]')
  expect(lines).toHaveLength(chart.crossAspects!.length)
  const { second } = chart.crossAspects![0]!
  const body = page.get(`.star-wheel [data-layer="secondary"][data-point="${second}"]`)
  expect(lines[0]!.attributes('data-second-longitude')).toBe(body.attributes('data-longitude'))
})

test('a chart of periods opens at them and marks the present one', () => {
  // 35 years after a birth in June 1990, and the house of each year begins at a birthday.
  expect(shown('profection').get('.reading-marked').text()).toContain('35岁')
})

test('the second ring’s data can be looked up, while the aspects stay those of the wheel', async () => {
  const page = shown('transit')
  const tap = (word: string) =>
    page
      .findAll('button')
      .find((button) => button.text() === word)!
      .trigger('click')
  await tap('星盘数据')
  expect(page.get('table').text()).toContain('双子 23°46′')
  await tap('行运盘')
  expect(page.get('table').text()).toContain('摩羯 10°')
  await tap('相位')
  expect(page.text()).toContain('本命盘 × 行运盘的跨盘相位')
})

test('the open table stays open below the next birth', async () => {
  const page = shown('natal')
  await page
    .findAll('button')
    .find((button) => button.text() === '星盘数据')!
    .trigger('click')
  await page.setProps({ stars: null })
  expect(page.find('table').exists()).toBe(false)
  await page.setProps({ stars: starsOfChart(chartOf('vedic')) })
  expect(page.get('table').text()).toContain('太阳')
})

test('two people stand beside each other with their names and both suns', () => {
  const [first, second] = [chartOf('natal'), chartOf('sky')]
  const result = readAstrologyCompareResult({
    participants: [
      { name: '林小满', chart: first },
      { name: '周远', chart: second },
    ],
    pairs: [{ first: 0, second: 1, aspects: [] }],
  })
  const page = mount(StarChart, { props: { stars: starsOfPair(result, result.pairs[0]!) } })
  expect(page.get('.star-captions').text()).toMatch(/林小满.*周远/s)
  expect(page.get('.star-three').text()).toMatch(/太阳.*双子.*摩羯/s)
})
