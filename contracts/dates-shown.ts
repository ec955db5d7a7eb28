const moments =
  /(\d{4})[-/年](\d{1,2})[-/月](\d{1,2})日?(?:[ T]*(\d{1,2})(?::|时(?=\d)|点(?=\d))(\d{1,2})(?::\d{2}|分)?)?/g

const twoDigits = (part: string) => part.padStart(2, '0')

/**
 * All dates of a text in one spelling, "2027年1月2日 08:05". Charts, cases and records keep theirs in several: by these
 * texts they are known again, so only what people read is written anew.
 */
export const datesShown = (text: string): string =>
  text
    .replace(moments, (_, year: string, month: string, day: string, hour?: string, minute = '0') => {
      const clock = hour === undefined ? '' : ` ${twoDigits(hour)}:${twoDigits(minute)}`
      return `${year}年${Number(month)}月${Number(day)}日${clock}`
    })
    // Behind a lunar date.
    .replace(
      /(\d{1,2})时(\d{1,2})分/g,
      (_, hour: string, minute: string) => `${twoDigits(hour)}:${twoDigits(minute)}`,
    )
    .replace(/([年月])0(?=\d)/g, '$1')
