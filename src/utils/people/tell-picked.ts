import { feedback } from '@/host/feedback'

/** After a form was filled with somebody's name, birth and place. */
export const tellPicked = (name: string): void => feedback.toast({ title: `已选择 ${name}`, low: true })
