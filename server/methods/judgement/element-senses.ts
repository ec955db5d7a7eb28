/** Where an element is at home, and the trades that go with it: common practice of today. */
export const elementSenses: Record<string, { side: string; move: string; trades: string[]; places: string }> =
  {
    木: {
      side: '东边',
      move: '往东边发展',
      places: '树多、通风的地方',
      trades: ['教育', '出版', '医药', '家具', '园艺'],
    },
    火: {
      side: '南边',
      move: '往南边发展',
      places: '朝阳、热闹的地方',
      trades: ['餐饮', '能源', '电子', '影视', '美业'],
    },
    土: {
      side: '家乡一带',
      move: '在家乡一带发展',
      places: '地势平稳、离亲友近的地方',
      trades: ['房产', '建筑', '农业', '仓储', '陶瓷'],
    },
    金: {
      side: '西边',
      move: '往西边发展',
      places: '整洁、规矩分明的地方',
      trades: ['金融', '机械', '汽车', '法律', '珠宝'],
    },
    水: {
      side: '北边',
      move: '往北边发展',
      places: '近水、人来人往的地方',
      trades: ['贸易', '物流', '旅游', '水产', '传播'],
    },
  }

/** What does a small child good, told to those who bring it up. */
export const childCare: Record<string, string> = {
  木: '多伸伸胳膊腿，闹情绪时抱一抱',
  火: '睡前安静些，玩热了先擦汗再喝水',
  土: '按时吃，甜的少一点',
  金: '多到有树的地方玩，换季时早添衣',
  水: '脚和肚子别着凉，天气好就晒晒太阳',
}

export const directions: Record<string, string> = { 木: '东', 火: '南', 土: '中', 金: '西', 水: '北' }
