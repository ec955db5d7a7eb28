import type { QuestionKind } from '../../../../contracts/answer.ts'

/**
 * 八门克应: what a door says over the door at home in its palace, and over an earth stem. After 奇门遁甲秘笈大全 4 and 5.
 * 伤 over 生 and 死 over 杜 are missing in the copy that could be read.
 */
const rows = `
休 休求财、见贵人都吉。 生能借女方之力得利，只是来得慢。 伤上任有喜，求财落空，亲友因分家生变。 杜容易破财，丢失的东西难找。 景等的文书不来，还有口舌。 死求文书、打官司和远行都不利。 惊破财又受惊，留意生病。 开开店、见贵人大吉。
休 戊钱财上谈得拢。 乙小事可以求得，大事不要贪多。 丙文书上有喜讯。 丁争执和官司会平息。 己起先不明不白，最后平安。 庚官司先判后和解。 辛病渐渐好转，失物找不回来。 壬因女方牵扯出官司。 癸官司里有女方的牵连。
生 休借女方之力能得利。 生远行求财吉。 伤亲友有变化，路上不顺。 杜暗中谋划反而破财。 景家中妇幼先不安，后来平安。 死为田宅打官司，难以挽回。 惊长辈为钱财争讼，病好得慢。 开见贵人，事业大有发展。
生 戊婚事、求财都吉。 乙生产顺利，只是来得晚。 丙婚约、文书、任命都有喜。 丁官司、婚事和求财都有利。 己得贵人扶持。 庚争财产，反而破财。 辛官司和疾病先忧后吉。 壬失去的钱财还能找回。 癸婚事不成，其他事情都吉。
伤 休托人办事，谋求不利。 伤远行当心受伤。 杜丢失东西，又惹官司。 景为文书起口舌。 死官司临身，不宜出门。 惊为家人的身体担心。 开开业开张，要防损失。
伤 戊失物难以找回。 乙谋求不成，反而失财。 丙路上有损失。 丁传来的消息不实。 己钱财散去，身体也累垮。 庚打官司会受处罚。 辛夫妻之间生怨气。 壬受盗案牵连。 癸有冤屈，难以申诉。
杜 休求财有收益。 生为小孩破财。 伤兄弟争家产。 杜父母身体不适，田宅上有事。 景文书受阻。 死丢失文书，又要破财。 惊家里互相猜疑，提防打官司。 开先破财，后来转吉。
杜 戊在不起眼的地方得财。 乙暗中求事能成，却留下官司。 丙契约文件容易遗失。 丁男方惹上官司。 己暗中害人，给自己招来是非。 庚因女方受处罚。 辛伤了人，惹成官司。 壬防私情和盗窃，凶。 癸百事受阻。
景 休遗失文书，争讼不休。 生生产有喜，财源兴旺。 伤亲戚之间有口舌。 杜钱财散出以后才平静。 景文书没有动静，小孩让人担忧。 死为田宅争讼。 惊家里人的身体要留意。 开升迁吉。
景 戊因钱财争讼，远行倒吉。 乙官司打不成。 丙文书催得急，并不有利。 丁因文书招来是非。 己被公事牵连。 庚麻烦是自己招来的。 辛女方出面争讼。 壬受盗贼牵连。 癸因手下人受罚。
死 休求财不吉，求医问道吉。 生因旧人旧事得财，病情有转机。 伤为官司受罚。 景为契约见官，先怒后喜。 死公事拖延，凶。 惊官司了结不了，忧虑伤身。 开见贵人、求文书大利。
死 戊钱财里面有诈。 乙所求不成。 丙来的消息让人担忧。 丁多照顾家中老人。 己病和官司都拖得久。 庚怀孕的按时检查，听医生的。 辛失盗难以破获。 壬官司是自己惹来的。 癸婚嫁不吉。
惊 休因口舌得财，来得迟但吉。 生为妻子和钱财操心，后来平安。 伤合谋的事泄露，惹成官司。 杜失物破财，不算大凶。 景官司不停，小孩要多照看。 死家中有异样，惹出是非。 惊多疑多惧，睡不安稳。 开官司让人受惊，见到喜事就不凶。
惊 戊损失钱财，音信受阻。 乙谋财不得。 丙文书让人受惊。 丁受官司牵连。 己被狗咬伤，惹成争讼。 庚路上遇到盗贼。 辛因女方惹成官司。 壬防官司缠身，有病早治。 癸失盗难以追回。
开 休开店做买卖大利。 生见贵人，心愿能成。 伤有变动，不吉。 杜提防失物，契约上小有凶险。 景见贵人可以，文书不利。 死先忧后喜。 惊百事不利。 开贵人带来财喜。
开 戊名和利都能得到。 乙小钱可以求得。 丙得贵人授予职务。 丁远方的消息一定会到。 己事情还没有定论。 庚路上遇到争讼。 辛女方要出远门。 壬远行有损失。 癸女方损失财物。`

const sayings = new Map(
  rows
    .trim()
    .split('\n')
    .flatMap((row) => {
      const [door = '', ...entries] = row.split(' ')
      return entries.map((entry) => [door + entry[0]!, entry.slice(1)] as const)
    }),
)

export interface DoorSaying {
  name: string
  duanyu: string
}

/** The door stands in a palace where another one is at home, over one earth stem or two. */
export const doorSayings = (door: string, homeDoor: string, earthStems: string): DoorSaying[] =>
  [homeDoor, ...earthStems].flatMap((below, at) => {
    const duanyu = sayings.get(door + below)
    return below && duanyu ? [{ name: `${door}门加${below}${at ? '' : '门'}`, duanyu }] : []
  })

const lost = /丢失|遗失|失物|盗|失去的/
const money = /财|钱/
const papers = /文书|文件|契约/

/** How the sayings speak of a matter. */
const matters: Partial<Record<QuestionKind, RegExp>> = {
  ...{ 失物: lost, 走失: lost, 求财: money, 生意: money, 讨债: money, 借钱: money, 买卖: money },
  ...{ 文书: papers, 考试: papers, 消息: /消息|文书|音信/, 工作: /升迁|职务|任命|事业/, 见人: /贵人/ },
  ...{ 感情: /婚|夫妻/, 外遇: /婚|夫妻|私情/, 出行: /远行|路上|出门/, 官司: /官司|争讼|处罚/ },
  ...{ 疾病: /病|身体|求医/, 孕育: /生产|怀孕/ },
}

/** Without those on the very matter asked: the answer has weighed the whole board, and one door may say the opposite. */
export function besideAnswer(said: DoorSaying[], kind: QuestionKind | ''): DoorSaying[] {
  const asked = kind && matters[kind]
  return asked ? said.filter(({ duanyu }) => !asked.test(duanyu)) : said
}
