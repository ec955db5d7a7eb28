// @vitest-environment node
import { expect, test } from 'vitest'
import { zodiacSigns } from '../../../contracts/astrology'
import { houseAt, isDayBirth, pointsOf, skyOver, type Figure } from './figure'
import { plainCusps } from './houses'
import { settingOf } from './setting'
import { angleTo } from './zodiac'

/**
 * Births by the clock of their place (+ for the second of two equal times), then sun, moon, Mercury to Pluto, then
 * ascendant, midheaven and the cusps of the houses 11, 12, 2 and 3, in degrees.
 *
 * The positions come from the state of the solar system that JPL's DE405 gives for 1969, integrated from there to each
 * date; the cusps from halving the arc between meridian and horizon. Placidus has none beyond the polar circles.
 */
const births = `
1900-03-21 06:30 Europe/London 51.5074 -0.1278 | 0.200 235.024 7.094 42.170 346.013 250.800 274.565 252.477 84.279 74.782 | 13.525 275.226 294.008 320.477 55.230 77.454
1908-08-08 08:08 America/New_York 40.7128 -74.0060 | 135.547 264.786 122.920 97.795 139.993 142.440 9.938 283.717 105.754 85.431 | 171.773 80.471 114.254 145.091 197.092 227.037
1912-04-14 23:40 Australia/Sydney -33.8688 151.2093 | 24.235 349.095 25.847 2.394 94.959 255.132 49.706 303.226 111.035 87.161 | 300.538 200.109 235.395 269.865 322.626 348.658
1919-05-04 14:00 Asia/Shanghai 31.2304 121.4737 | 42.684 97.816 16.348 80.013 44.019 101.398 141.447 331.246 126.599 94.935 | 152.113 59.703 92.372 123.420 177.689 207.315
1926-04-21 02:40 Europe/London 51.5074 -0.1278 | 30.206 132.123 4.662 343.956 320.866 322.510 234.445 357.356 142.035 102.706 | 291.417 235.585 254.130 271.118 348.487 30.339
1932-07-30 19:15 America/Caracas 10.4806 -66.9036 | 127.545 98.244 151.324 90.771 86.759 147.587 300.955 23.391 156.600 112.140 | 322.758 239.925 266.520 293.121 357.396 30.587
1943-10-11 16:00 Asia/Kolkata 25.5941 85.1376 | 197.195 348.055 179.329 157.851 80.308 141.264 86.629 68.557 182.376 128.550 | 328.806 248.476 272.520 297.734 8.511 41.693
1940-06-15 09:20 Asia/Shanghai 31.2304 121.4737 | 83.747 199.255 106.680 101.477 108.251 36.391 40.527 53.851 172.762 121.403 | 128.622 31.778 66.059 98.847 152.026 179.611
1942-11-20 08:30 America/New_York 41.4090 -75.6624 | 237.559 30.986 231.536 238.554 222.590 115.134 69.953 62.774 181.515 127.226 | 243.192 169.909 199.945 223.489 275.340 313.081
1943-07-26 06:30 Europe/London 51.5300 -0.0800 | 122.325 56.061 131.239 163.670 42.316 125.521 81.979 67.798 179.814 126.705 | 124.131 11.335 50.892 92.248 140.761 162.009
1943-02-25 00:10 Europe/London 53.4084 -2.9916 | 335.474 210.412 309.894 359.335 291.398 105.547 65.913 60.701 181.363 125.474 | 213.188 135.998 169.483 194.456 240.689 276.093
1945-06-19 16:00 Asia/Yangon 16.8661 96.1951 | 87.720 197.572 91.906 42.146 35.820 169.358 102.124 74.118 183.657 128.657 | 232.553 143.613 175.760 205.785 261.700 291.873
1945-01-08 23:55 Pacific/Auckland -41.2866 174.7756 | 287.860 219.411 264.948 333.067 272.002 177.475 96.462 69.725 186.433 129.573 | 199.422 100.291 122.858 153.084 235.340 259.425
1947-07-08 12:00 America/Argentina/Buenos_Aires -34.6037 -58.3816 | 105.598 342.647 115.205 90.077 65.285 227.774 128.887 83.369 188.121 132.144 | 183.636 92.146 115.237 143.573 222.126 249.377
1949-10-01 15:00 Asia/Shanghai 39.9042 116.4074 | 187.767 303.049 193.180 229.435 134.882 292.591 163.145 94.975 194.644 137.643 | 301.248 233.479 255.519 276.448 347.248 25.790
1950-08-15 11:50 Asia/Tokyo 35.6762 139.6503 | 141.676 158.930 168.234 118.152 212.652 333.940 168.776 97.907 195.217 137.949 | 213.083 127.646 160.399 189.072 241.770 273.694
1954-01-29 04:30 America/Chicago 33.0576 -89.5876 | 308.993 244.533 319.158 308.855 233.577 76.656 219.045 110.314 206.063 144.151 | 269.686 197.413 224.861 247.860 305.062 343.312
1955-02-24 19:15 America/Los_Angeles 37.7749 -122.4194 | 335.748 7.748 314.362 291.172 29.090 110.508 231.163 114.135 208.051 145.323 | 172.291 81.315 114.474 145.209 198.243 228.353
1958-08-29 07:33 America/Chicago 41.5934 -87.3464 | 155.660 338.801 145.646 136.457 51.811 208.454 259.120 133.476 212.566 152.152 | 170.650 79.070 113.090 144.015 195.679 225.504
1961-07-01 19:45 Europe/London 52.8300 0.5000 | 99.663 325.038 93.201 54.400 151.646 305.097 297.814 143.336 218.637 156.044 | 258.412 203.052 226.053 243.295 299.808 348.356
1961-08-04 19:24 Pacific/Honolulu 21.3069 -157.8583 | 132.548 63.358 122.332 91.789 172.577 300.859 295.331 145.271 218.606 156.978 | 318.052 238.893 263.981 289.023 355.908 30.299
1963-06-25 23:00 Africa/Johannesburg -29.8587 31.0218 | 93.576 149.499 74.757 75.861 161.901 16.393 322.708 152.119 223.119 159.850 | 350.667 260.163 291.927 322.442 17.981 48.328
1967-12-01 13:20 Europe/Oslo 69.6492 18.9553 | 248.616 246.380 233.829 203.372 299.747 155.147 5.703 178.686 234.618 172.691 | 338.069 273.327
1970-05-05 22:22 America/Sao_Paulo -23.5505 -46.6333 | 45.113 50.601 50.214 69.990 71.779 209.293 42.522 185.240 239.923 174.912 | 295.103 198.816 232.548 265.035 319.411 347.068
1974-01-06 02:30 America/New_York 25.7617 -80.1918 | 285.602 74.377 283.769 311.178 34.537 315.583 90.119 207.470 248.508 186.826 | 222.515 135.346 167.604 196.982 251.756 282.795
1976-09-09 00:10 Asia/Urumqi 43.8256 87.6168 | 166.201 348.714 187.855 188.624 190.016 61.006 131.659 214.504 251.272 190.606 | 101.091 347.006 22.588 64.457 119.679 140.493
1979-06-21 03:15 Asia/Taipei 25.0330 121.5654 | 88.859 44.517 110.637 71.000 56.219 128.767 158.570 227.440 258.849 196.433 | 60.824 316.260 346.855 23.302 86.779 110.635
1981-11-01 05:45 Australia/Perth -31.9505 115.8605 | 218.386 262.610 200.028 265.154 156.254 204.582 195.942 239.056 262.982 204.835 | 225.263 120.029 147.391 182.940 253.545 276.792
1983-12-21 12:34 Europe/Moscow 68.9585 33.0827 | 268.942 106.534 286.617 227.233 198.885 263.516 222.985 250.527 268.947 211.545 | 30.559 266.305
1985-12-31 23:59 Asia/Kathmandu 27.7172 85.3240 | 280.032 152.052 262.550 275.515 220.430 318.206 245.136 259.487 273.578 216.907 | 191.260 101.680 133.280 163.674 219.802 250.238
1986-05-04 02:30 Asia/Shanghai 30.5728 104.0668 | 43.021 345.055 23.402 68.485 286.082 345.859 248.128 261.810 275.628 215.769 | 321.968 244.875 268.148 292.121 3.845 38.170
1988-09-11 01:30 Asia/Shanghai 22.5431 114.0579 | 168.171 162.622 194.217 123.406 9.889 65.811 266.033 267.056 277.438 220.522 | 91.693 350.727 24.632 59.491 115.624 141.142
1988-09-11 01:30+ Asia/Shanghai 22.5431 114.0579 | 168.212 163.113 194.265 123.450 9.881 65.813 266.033 267.056 277.438 220.523 | 105.169 7.103 41.103 74.457 129.237 156.042
1988-09-17 10:30 Asia/Seoul 37.5665 126.9780 | 174.341 238.990 200.838 130.268 8.408 66.035 266.181 267.101 277.420 220.706 | 213.022 128.223 161.094 189.483 241.620 273.824
1990-06-15 12:00 Asia/Shanghai 23.0215 113.1214 | 83.771 340.372 65.050 48.337 10.772 105.808 294.054 278.180 283.726 225.409 | 153.717 63.295 94.396 124.572 181.226 211.689
1994-10-30 01:30 America/New_York 42.3601 -71.0589 | 216.563 157.471 200.815 222.536 133.548 231.144 335.769 292.725 290.784 237.134 | 148.706 52.163 87.710 120.502 171.164 198.941
1994-10-30 01:30+ America/New_York 42.3601 -71.0589 | 216.605 158.045 200.816 222.512 133.569 231.153 335.768 292.726 290.785 237.135 | 160.349 66.640 101.370 133.047 184.132 213.104
1999-08-11 11:08 Europe/Bucharest 44.4268 26.1025 | 138.233 136.602 120.089 152.212 226.779 34.676 46.873 314.674 302.550 247.754 | 193.338 106.091 140.049 169.354 219.873 251.187
2000-02-29 17:17 America/Argentina/Ushuaia -54.8019 -68.3030 | 340.552 279.619 342.156 314.383 13.481 32.643 42.394 318.142 305.361 252.841 | 87.278 37.245 57.130 72.637 136.613 186.706
2004-04-04 02:15 Australia/Lord_Howe -31.5553 159.0821 | 14.222 170.705 31.336 60.032 68.537 160.399 96.954 335.040 314.877 262.219 | 323.848 230.084 263.338 294.870 348.574 17.590
2008-08-08 20:08 Asia/Hong_Kong 22.3193 114.1694 | 136.313 222.524 146.379 152.858 173.111 283.982 158.624 351.977 323.038 268.747 | 338.429 254.836 279.355 305.810 16.649 48.454
2012-06-21 04:00 Antarctica/McMurdo -77.8419 166.6863 | 89.716 101.428 112.776 68.439 173.496 62.014 202.782 8.333 333.084 278.489 | 16.138 313.488
2017-03-26 02:30 Europe/Berlin 52.5200 13.4050 | 5.582 338.675 22.534 4.555 41.494 199.871 267.692 23.376 342.598 289.237 | 274.905 222.036 241.939 258.305 325.705 12.840
2021-12-04 18:00 Atlantic/Reykjavik 66.0449 -17.3389 | 252.802 258.900 255.889 292.535 233.972 325.899 309.271 41.633 350.405 295.131 | 114.964 324.119 354.234 73.084 120.812 129.502
2024-02-10 00:00 Asia/Singapore 1.3521 103.8198 | 320.388 316.271 306.961 291.340 297.248 38.274 337.452 49.167 356.034 300.628 | 215.035 120.854 151.119 183.322 244.680 272.637
`

const minutesApart = (one: number, other: number) => Math.abs(angleTo(one, other)) * 60
const numbers = (texts: string) => texts.split(' ').map(Number)

test.each(births.trim().split('\n'))('%s', (line) => {
  const [birth, planets, angles] = line.split(' | ') as [string, string, string]
  const [date, time, timezone, latitude, longitude] = birth.split(' ') as [
    string,
    string,
    string,
    string,
    string,
  ]
  const occurrence = time.endsWith('+') ? 'later' : 'earlier'
  const place = { timezone, latitude, longitude, placeLabel: '', occurrence } as const
  const sky = skyOver(settingOf({ ...place, date, time: time.slice(0, 5) }))

  numbers(planets).forEach((expected, at) => {
    const { key, longitude: found } = sky.planets[at]!
    expect(minutesApart(found, expected), key).toBeLessThan(key === 'Moon' ? 2 : 1)
  })
  const [ascendant, midheaven, ...cusps] = numbers(angles) as [number, number, ...number[]]
  expect(minutesApart(sky.ascendant, ascendant)).toBeLessThan(1)
  expect(minutesApart(sky.midheaven, midheaven)).toBeLessThan(1)
  expect(sky.houses.system).toBe(cusps.length ? 'placidus' : 'whole-sign')
  expect(houseAt(sky.houses, sky.ascendant)).toBe(1)
  if (cusps.length) expect(houseAt(sky.houses, sky.midheaven)).toBe(10)
  for (const [at, house] of [11, 12, 2, 3].slice(0, cusps.length).entries())
    expect(minutesApart(sky.houses.cusps[house - 1]!, cusps[at]!), `house ${house}`).toBeLessThan(1)
})

/** Charts that others printed, to the minute. */
const printed: [name: string, where: string, places: string][] = [
  [
    'a birth in Norfolk',
    '1961-07-01 19:45 Europe/London 52.8333 0.5',
    'Sun巨蟹9°40 Moon水瓶25°02 Mercury巨蟹3°12 Venus金牛24°24 Mars处女1°39 Jupiter水瓶5°06 Saturn摩羯27°49 ' +
      'Uranus狮子23°20 Neptune天蝎8°38 Pluto处女6°03 NorthNode狮子29°43 Ascendant射手18°24 Midheaven天秤23°03',
  ],
  [
    'a birth in Coventry',
    '1949-09-09 10:40 Europe/London 52.3333 -1.5167',
    'Sun处女16°22 Moon白羊8°08 Mercury天秤13°11 Venus天秤23°43 Mars狮子1°23 Jupiter摩羯22°29 Saturn处女10°27 ' +
      'Uranus巨蟹4°35 Neptune天秤13°52 Pluto狮子17°06 Ascendant天秤28°55 Midheaven狮子9°09',
  ],
  [
    'a birth in Atlanta',
    '1977-06-08 08:45 America/New_York 33.749 -84.388',
    'Sun双子17°36 Moon双鱼16°26 Mercury金牛26°17 Venus金牛2°02 Mars金牛1°47 Jupiter双子14°36 Saturn狮子12°48 ' +
      'Uranus天蝎8°16 Neptune射手14°42 Pluto天秤11°27 Ascendant巨蟹18°00',
  ],
]

const placeOf = (text: string): [key: string, longitude: number] => {
  const [, key, sign, degrees, minutes] = /^(\w+?)(\D\D)(\d+)°(\d+)$/.exec(text)!
  return [key!, 30 * zodiacSigns.findIndex((name) => name === sign) + Number(degrees) + Number(minutes) / 60]
}
const longitudeIn = (sky: Figure, key: string) => pointsOf(sky).find((point) => point.key === key)!.longitude

test.each(printed)('%s stands as it was printed', (_name, where, places) => {
  const [date, time, timezone, latitude, longitude] = where.split(' ') as [
    string,
    string,
    string,
    string,
    string,
  ]
  const sky = skyOver(settingOf({ date, time, timezone, latitude, longitude, placeLabel: '' }))
  for (const [key, expected] of places.split(' ').map(placeOf))
    expect(minutesApart(longitudeIn(sky, key), expected), key).toBeLessThan(1.1)
})

test('before 1950 the summer time of Shanghai was its own', () => {
  const noon = { date: '1947-07-01', time: '12:00', timezone: 'Asia/Shanghai', placeLabel: '' }
  const instantIn = (latitude: number, longitude: number) =>
    settingOf({ ...noon, latitude, longitude })
      .instant.toISOString()
      .slice(11, 16)
  expect([instantIn(31.23, 121.47), instantIn(29.56, 106.55)]).toEqual(['03:00', '04:00'])
})

test('an ascendant stands in the first of the houses that begin with it', () => {
  for (let ascendant = 0; ascendant < 360; ascendant += 0.737)
    expect(houseAt({ cusps: plainCusps('equal', ascendant) }, ascendant), String(ascendant)).toBe(1)
})

test.each([
  ['the midnight sun', '1990-06-21', '00:30', 69.65, 18.96, 'Europe/Oslo', true],
  ['a noon without one', '1990-12-21', '12:00', 69.65, 18.96, 'Europe/Oslo', false],
  ['midsummer in the far south', '1990-12-21', '00:30', -77.84, 166.67, 'Antarctica/McMurdo', true],
  ['an evening in Shanghai', '1990-06-21', '20:30', 31.23, 121.47, 'Asia/Shanghai', false],
])('%s decides between day and night', (_name, date, time, latitude, longitude, timezone, isDay) => {
  const setting = settingOf({ date, time, latitude, longitude, timezone, placeLabel: '' })
  expect(isDayBirth(skyOver(setting))).toBe(isDay)
})
