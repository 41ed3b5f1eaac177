/** How notes get out of other apps. The guides are in Chinese in every language, as are the menus that they name. */

export type SourceKey = 'weread' | 'dedao' | 'apple' | 'shouji' | 'dayone'

/** A screen of the other app, and what is pressed there. */
export interface GuideScreen {
  title: string
  /**
   * The label as the other app shows it, so it is kept literally; a button without words is given
   * by its sign, as '···'.
   */
  press: string
  /**
   * Set where `press` is a switch to be turned on and not an entry that leads further, as
   * 「允许共享大量数据」 under 「高级」.
   */
  isSwitch?: boolean
}

export interface GuideStep {
  heading: string
  /**
   * Either several short actions, in the order in which they are done, or one full sentence.
   */
  lines: string[]
  /**
   * Not paired with `lines` by place: the first step of 'weread' has three lines but two screens.
   */
  screens?: GuideScreen[]
  /** `address` is a name among the configuration's outside addresses. */
  link?: { text: string; address: string }
  /**
   * Marks a step that is easily passed over though the later ones rest on it, here the permission
   * to share large data before the export.
   */
  isImportant?: boolean
}

/**
 * Shared by a source and its `without`, so the replacement brings its own notices too. For 'apple'
 * these are empty: warnings about the shortcut's permissions would make no sense beside steps that
 * do without the shortcut.
 */
interface Guide {
  steps: GuideStep[]
  notices: string[]
}

export interface OtherSource extends Guide {
  /**
   * Becomes the import type in the settings, where 'weread' and 'dedao' are read from pasted text
   * and the other three from files. A new key therefore needs a parser there, and either an entry
   * in `FILE_TYPES` or a place among the pasted ones.
   */
  key: SourceKey
  /** The last part of the key of its name in the list. */
  label: string
  icon: string
  title: string
  heading: string
  /** What is told in place of its steps where nothing leads to what they need. */
  without?: Guide & { address: string }
}

/**
 * Fits the two sources with pasted text, because the settings split that text into the user's
 * ideas and the highlights and let the user choose.
 */
const OWN_IDEAS = '建议只导入「批注」，留下自己真实的想法。'
/**
 * For the sources that have an input box in place of an upload area.
 */
const PASTE = '将复制的笔记粘贴到导入页面的输入框，点击「完成」。'
/**
 * For the three sources that hand over files; 'dedao' words this step itself, since copied text is
 * sent there.
 */
const SEND = '通过隔空投送、微信或 QQ 发送到电脑，建议发送给自己。'

/**
 * The last step of each source has to agree with what the settings accept: pasted text for
 * 'weread' and 'dedao', one .zip for 'apple', one .csv for 'dayone', and several .html files for
 * 'shouji', the one type of which more than the first file is read.
 */
export const otherImportSources: OtherSource[] = [
  {
    key: 'weread',
    label: 'weRead',
    icon: 'BookOpenIcon',
    title: '微信读书',
    heading: '如何将「微信读书」笔记导入到 kovra',
    steps: [
      {
        heading: '在电脑上复制笔记',
        lines: [
          '在电脑浏览器中打开微信读书网页版并登录',
          '打开一本读过的书，在侧边栏找到「笔记」',
          '点击右下角的「复制全部笔记」',
        ],
        screens: [
          { title: '侧边栏', press: '笔记' },
          { title: '笔记', press: '复制全部笔记' },
        ],
        link: { text: '打开微信读书网页版', address: 'weread' },
      },
      { heading: '在此页面完成导入', lines: [PASTE] },
    ],
    notices: [OWN_IDEAS],
  },
  {
    key: 'dedao',
    label: 'iGet',
    icon: 'quote',
    title: '得到',
    heading: '如何将「得到」笔记导入到 kovra',
    steps: [
      {
        heading: '在手机上复制笔记',
        lines: [
          '打开得到 App，进入「我的」',
          '在「我的内容」中点击「笔记」',
          '选择一门课程、一本书或自己写下的内容',
          '点击「复制笔记」',
        ],
        screens: [
          { title: '我的内容', press: '笔记' },
          { title: '笔记', press: '复制笔记' },
        ],
      },
      { heading: '将笔记内容传输到电脑', lines: ['通过微信或 QQ 将复制的文字发送到电脑，建议发送给自己。'] },
      { heading: '在电脑端完成导入', lines: [PASTE] },
    ],
    notices: [OWN_IDEAS],
  },
  {
    key: 'apple',
    label: 'appleNotes',
    icon: 'agentToolDocument',
    title: 'Apple备忘录',
    heading: '如何将「iPhone 备忘录」内容导入到 kovra',
    steps: [
      {
        heading: '安装「快捷指令」',
        lines: ['确认 iPhone 上已安装「快捷指令」App。'],
        link: { text: '前往 App Store', address: 'shortcuts-app' },
      },
      {
        heading: '允许共享大量数据',
        lines: ['在「设置」→「快捷指令」→「高级」中打开「允许共享大量数据」。'],
        screens: [
          { title: '快捷指令', press: '高级' },
          { title: '高级', press: '允许共享大量数据', isSwitch: true },
        ],
        isImportant: true,
      },
      { heading: '解锁全部备忘录', lines: ['打开「备忘录」，解锁每一条已锁定的备忘录。'] },
      {
        heading: '导出数据',
        lines: ['添加并运行导出用的快捷指令，它会生成一个 ZIP 文件。'],
        screens: [
          { title: '获取快捷指令', press: '添加快捷指令' },
          { title: '询问权限', press: '始终允许' },
        ],
        link: { text: '获取快捷指令', address: 'shortcut-notes' },
      },
      { heading: '将导出的压缩文件传输到电脑', lines: [SEND] },
      { heading: '在电脑端完成文件上传', lines: ['在导入页面上传这个 .zip 文件。'] },
    ],
    notices: [
      '导出的文件保存在手机上，导入完成后请及时删除。',
      '部分格式可能会丢失。',
      '只要有一条备忘录未解锁，全部备忘录都无法导出。',
      '快捷指令询问权限时，请选择「始终允许」。',
    ],
    without: {
      address: 'shortcut-notes',
      steps: [
        {
          heading: '将备忘录存为文本文件',
          lines: [
            '每条备忘录存为一个 .txt 文件，编码为 UTF-8',
            '以创建时间命名，例如「2024-01-05 10-30.txt」；其他名称的笔记使用导入时间',
          ],
        },
        {
          heading: '压缩并上传',
          lines: ['将全部 .txt 文件压缩为一个不带密码的 .zip 文件，在导入页面上传。'],
        },
      ],
      notices: [],
    },
  },
  {
    key: 'shouji',
    label: 'shouji',
    icon: 'edit',
    title: '手记',
    heading: '如何将「手记」日记导入到 kovra',
    steps: [
      {
        heading: '在手机上导出数据',
        lines: ['打开「手记」', '点击左上角的「···」', '选择「导出」'],
        screens: [
          { title: '手记', press: '···' },
          { title: '菜单', press: '导出' },
        ],
      },
      {
        heading: '找到导出的文件',
        lines: ['在 iCloud 云盘中依次打开 手记、Apple 手记条目、Entries，选中全部 HTML 文件。'],
      },
      { heading: '将文件传输到电脑', lines: [SEND] },
      { heading: '在电脑端完成导入', lines: ['在导入页面上传全部 HTML 文件。'] },
    ],
    notices: ['导出的是多个独立的 HTML 文件，上传时请一并选中。'],
  },
  {
    key: 'dayone',
    label: 'dayOne',
    icon: 'calendar',
    title: 'DayOne',
    heading: '如何将「Day One」日记导入到 kovra',
    steps: [
      {
        heading: '在手机上导出数据',
        lines: [
          '点击右上角的头像，进入设置',
          '选择「导入/导出」',
          '选择「导出逗号分隔(.csv)」和「无媒体」',
          '将 CSV 文件存储到「文件」',
        ],
        screens: [
          { title: '设置', press: '导入/导出' },
          { title: '导入/导出', press: '导出逗号分隔(.csv)' },
          { title: '导出', press: '无媒体' },
        ],
      },
      { heading: '将导出的文件传输到电脑', lines: [SEND] },
      { heading: '在电脑端完成导入', lines: ['在导入页面上传这个 CSV 文件。'] },
    ],
    notices: [],
  },
]
