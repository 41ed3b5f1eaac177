/*
 * Wording for exploring memos by relatedness: the loading title, the two cases with nothing to
 * show, the actions on a memo, and the zoom controls. It is registered under 'pages' as the branch
 * randomWalk.
 */
import { defineTexts } from './define'

/**
 * noMemo and lonely cover different cases: the first means no memo was found and points to an
 * unfinished sync, the second that a memo exists but nothing relates to it. The 100% in zoomReset
 * is fixed text, not a placeholder, so it has to match the zoom level that the control restores.
 */
export default defineTexts('pages', {
  randomWalk: {
    loading: {
      title: { zh: '正在探索', en: 'Exploring', 'zh-TW': '正在探索' },
    },
    noMemo: {
      zh: '未找到笔记，请等数据同步完成后再试',
      en: 'No memo was found. Try again once the sync is done.',
      'zh-TW': '未找到筆記，請等資料同步完成後再試',
    },
    lonely: {
      zh: '还没有与这条笔记相关的内容',
      en: 'Nothing related to this memo yet',
      'zh-TW': '還沒有與這條筆記相關的內容',
    },
    fromHere: { zh: '从这条笔记开始漫步', en: 'Roam from this memo', 'zh-TW': '從這則筆記開始漫步' },
    startElsewhere: { zh: '换一条开始', en: 'Start elsewhere', 'zh-TW': '換一條開始' },
    center: { zh: '居中焦点', en: 'Center the focus', 'zh-TW': '置中焦點' },
    expand: { zh: '展开相关', en: 'Show related', 'zh-TW': '展開相關' },
    share: { zh: '分享', en: 'Share', 'zh-TW': '分享' },
    quote: { zh: '批注', en: 'Annotate', 'zh-TW': '批註' },
    edit: { zh: '编辑', en: 'Edit', 'zh-TW': '編輯' },
    delete: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
    similarityTip: {
      zh: 'AI 通过理解笔记含义来寻找相关内容，而非关键词匹配。相关度越高，主题越接近。',
      en: 'AI finds related memos by their meaning, not by keywords. The higher the number, the closer the subject.',
      'zh-TW': 'AI 透過理解筆記含義來尋找相關內容，而非關鍵字比對。相關度越高，主題越接近。',
    },
    zoomOut: { zh: '缩小', en: 'Zoom out', 'zh-TW': '縮小' },
    zoomIn: { zh: '放大', en: 'Zoom in', 'zh-TW': '放大' },
    zoomReset: { zh: '恢复 100%', en: 'Back to 100%', 'zh-TW': '恢復 100%' },
  },
})
