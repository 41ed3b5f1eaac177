/** What the report's figures and codes are called. */

/** Books of about the length of a year's writing: below so many characters, one of these. */
const annualReportBooks: [bound: number, titles: string[]][] = [
  [3000, ['飞鸟集', '若是春天来临', '伊索寓言']],
  [10000, ['道德经', '人生的智慧', '孙子兵法']],
  [30000, ['小王子', '老人与海', '徒然草']],
  [60000, ['局外人', '悉达多', '麦田里的守望者']],
  [100000, ['瓦尔登湖', '看不见的城市', '月亮与六便士']],
  [300000, ['人类简史', '百年孤独', '三体']],
  [Infinity, ['追忆似水年华', '红楼梦', '战争与和平']],
]

const annualThemeEmoji = new Map([
  ['推进项目', '🏗️'],
  ['钻研新知', '🧠'],
  ['观察世界', '🌍'],
  ['优化系统', '⚙️'],
  ['财富智慧', '💰'],
  ['关照身体', '💪'],
  ['觉察自我', '❤️'],
  ['亲密与人', '🤝'],
  ['精神食粮', '🎮'],
  ['捕捉灵感', '✨'],
])

const annualPersonaTypes: Partial<Record<string, { name: string; description: string }>> = {
  IESF: { name: '情绪收纳师', description: '你给每种心情贴上标签、放进抽屉，内心世界井井有条。' },
  IESD: { name: '心灵建筑师', description: '你用结构搭建感性的宫殿，让每一次内省都如建筑般稳固而深刻。' },
  IELF: {
    name: '吟游诗人',
    description: '你的笔记是散落在生活缝隙里的诗句，随性地记录当下的心绪，浪漫而自由。',
  },
  IELD: { name: '独白作家', description: '你的笔记是一场漫长的内心独白，在流动的文字中，你诚实地面对自己。' },
  IRSF: {
    name: '人生优化师',
    description: '你把生活变成可迭代的系统，用精炼的笔记持续微调，每一天都是更好版本的自己。',
  },
  IRSD: {
    name: '人生战略家',
    description: '你不仅仅是在记录，更是在复盘与推演，将生活当作一场需要长期主义的战略游戏。',
  },
  IRLF: {
    name: '灵感捕手',
    description: '思维的火花稍纵即逝，而你总是能敏捷地挥动捕网，不让任何一个灵感逃脱。',
  },
  IRLD: { name: '哲学家', description: '在思维的旷野中独自远行，你的思考深刻且自由，不被任何框架所束缚。' },
  OESF: {
    name: '生活策展人',
    description: '你将世界的美好瞬间分门别类，像举办一场永不落幕的展览，珍藏每一份感动。',
  },
  OESD: {
    name: '纪录片导演',
    description: '你用镜头般的笔触深度记录世界的故事，每一篇笔记都是精心编排的一集，将人间的感动分幕珍藏。',
  },
  OELF: {
    name: '生活速写师',
    description: '你用寥寥数笔勾勒世界的美好瞬间，不求工整，只求鲜活，每一条笔记都是生活的即兴素描。',
  },
  OELD: {
    name: '人间观察员',
    description: '你是世界的深情旁观者，在自由流淌的文字里，把对人间的感动写成长长的情书。',
  },
  ORSF: {
    name: '卡片笔记门徒',
    description:
      '你掌握了知识复利的秘密：让碎片的思考像神经元一样连接，构建出不仅是仓库、更是工厂的第二大脑。',
  },
  ORSD: {
    name: '图书馆长',
    description: '你在构建一座知识的殿堂，每一条笔记都是分类严谨的藏书，厚重且有序。',
  },
  ORLF: {
    name: '知识猎手',
    description: '你拥有敏锐的嗅觉，在信息的丛林中快速穿行，不仅捕捉猎物，更享受发现的快感。',
  },
  ORLD: {
    name: '思想漫游者',
    description: '你潜入知识的深海，不依赖既定的航图，在广阔的未知中寻找真理的微光。',
  },
}

const annualPersonaDimensions: Partial<Record<string, { code: string; label: string }>> = {
  I: { code: 'I/O', label: '向内' },
  O: { code: 'I/O', label: '向外' },
  E: { code: 'E/R', label: '感性' },
  R: { code: 'E/R', label: '理性' },
  S: { code: 'S/L', label: '结构' },
  L: { code: 'S/L', label: '流动' },
  F: { code: 'F/D', label: '闪念' },
  D: { code: 'F/D', label: '沉思' },
}

export function bookOf(characters: number, chance = Math.random()): string {
  const [, titles] = annualReportBooks.find(([bound]) => characters < bound)!
  return titles[Math.floor(chance * titles.length)]!
}

export const getThemeEmoji = (name: string): string => annualThemeEmoji.get(name) ?? '📝'

/** What is not known of a code stays empty. */
export function personaOf(anyCase: string) {
  const code = anyCase.toUpperCase()
  const dimensions = [0, 1, 2, 3].map((place) => {
    const letter = code.charAt(place)
    return { letter, ...annualPersonaDimensions[letter] }
  })
  return { code, dimensions, ...annualPersonaTypes[code] }
}

export const formatCharacters = (count: number): { figure: string; unit: string } =>
  count >= 10_000
    ? { figure: (count / 10_000).toFixed(1), unit: '万字' }
    : { figure: String(count), unit: '字' }
