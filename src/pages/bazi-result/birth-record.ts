import { ownRecord } from '@/mixins/own-record'
import { unnamed, type Birth } from './birth'
import { readGender } from '@/utils/people/genders'

/** The cast in the user's history that the page shows. Two clients may be born in one minute: the name tells them apart. */
export const birthRecord = ownRecord<Birth>({
  key: 'baziHistory',
  isOwn: (page, { timestamp, gender, sect = page.sect, name }) =>
    Number(timestamp) === page.timestamp &&
    readGender(gender) === page.gender &&
    Number(sect) === page.sect &&
    (name || unnamed) === (page.name || unnamed),
})
