/*
 * Words the work on tags: the user menu and tag menu of the sidebar, pinning, renaming, deleting,
 * moving and choosing an icon. In TagTree an operation has its question, its button labels and its
 * outcome in groups of their own, and move_summary describes the effect of a move before it is
 * made. Deleting comes in two kinds that must not be mixed up: one deletes the memos along with
 * the tag, the other takes the tag out of the memos and leaves them. A merge is announced as
 * final, whereas an ordinary move has texts for undoing it.
 */
import { defineTexts } from './define'

/**
 * Removing just the tag draws on three groups: its title is delete_tag_messages.title1, its text
 * and success are in delete_tag_only_messages, and its button is in only_delete_tag_messages. Many
 * texts write the # themselves, so the value comes without one: target "work/plan" gives "Moved to
 * #work/plan". move_summary.merge writes no #. English may leave out count, as the question about
 * deleting memos does, but tag, target, parent and children must stand in all three languages. The
 * limit of 10 pinned tags is plain text, so a new limit means editing each language.
 */
export default defineTexts('components', {
  sidebar: {
    userMenu: {
      statistics: { zh: '记录统计', en: 'Statistics', 'zh-TW': '記錄統計' },
      cognitiveMap: { zh: '认知地图', en: 'Cognitive Map', 'zh-TW': '認知地圖' },
      notifications: { zh: '消息通知', en: 'Notifications', 'zh-TW': '訊息通知' },
      help: { zh: '帮助与反馈', en: 'Help&Feedback', 'zh-TW': '幫助與回饋' },
      download: { zh: '下载客户端', en: 'Download the client', 'zh-TW': '下載用戶端' },
      lock: { zh: '立即锁定', en: 'Lock now', 'zh-TW': '立即鎖定' },
      logout: { zh: '退出', en: 'Logout', 'zh-TW': '退出' },
    },
    tagmenu: {
      open: { zh: '标签菜单', en: 'Tag menu', 'zh-TW': '標籤選單' },
      pin: { zh: '置顶', en: 'Pin', 'zh-TW': '置頂' },
      unpin: { zh: '取消置顶', en: 'Cancel the pin', 'zh-TW': '取消置頂' },
      edit: { zh: '编辑名称/图标', en: 'Edit tag name and icon', 'zh-TW': '編輯名稱/圖示' },
      moveUp: { zh: '移到上一级', en: 'Move up one level', 'zh-TW': '移到上一級' },
      moveTo: { zh: '移动到…', en: 'Move to…', 'zh-TW': '移動到…' },
      delete: { zh: '删除标签', en: 'Delete tags', 'zh-TW': '刪除標籤' },
      onlyDelTag: { zh: '仅删除标签', en: 'Delete tags only', 'zh-TW': '僅刪除標籤' },
      delTag: { zh: '删除标签和笔记', en: 'Delete tags and notes', 'zh-TW': '刪除標籤和筆記' },
    },
  },

  TagTree: {
    setIcon: { zh: '设置标签图标', en: 'Set the icon of the tag', 'zh-TW': '設定標籤圖示' },
    changeIcon: { zh: '更改标签图标', en: 'Change the icon of the tag', 'zh-TW': '更改標籤圖示' },

    tag_cannot_be_empty: {
      zh: '标签名不能为空，请前往笔记内容修改',
      en: 'The tag name cannot be empty, please go to MEMO content modification',
      'zh-TW': '標籤名不能為空，請前往筆記內容修改',
    },
    pin_tag_cannot_be_empty: {
      zh: '置顶标签不能为空',
      en: 'Sticky tag cannot be empty',
      'zh-TW': '置頂標籤不能為空',
    },
    max_pinned_tag_count: {
      zh: '最多置顶 10 个标签哦',
      en: 'Pin up to 10 tags',
      'zh-TW': '最多置頂 10 個標籤哦',
    },
    pin_tag_success: { zh: '置顶成功', en: 'Pinned successfully', 'zh-TW': '置頂成功' },
    unpin_tag_success: { zh: '取消置顶成功', en: 'Unpinned successfully', 'zh-TW': '取消置頂成功' },

    messages: {
      waiting: { zh: '修改标签中，请稍候...', en: 'Please wait a moment.', 'zh-TW': '修改標籤中，請稍候...' },
      reject: {
        zh: '标签同步中，暂时无法修改',
        en: 'Tags are being synchronized , please modify later.',
        'zh-TW': '標籤同步中，暫時無法修改',
      },
      rename_tag_tips: {
        zh: '标签名中不能包含 #',
        en: 'There cannot be # in the tag name',
        'zh-TW': '標籤名中不能包含 #',
      },
    },

    delete_tag_messages: {
      title: { zh: '删除标签及笔记', en: 'Delete Tag & MEMO', 'zh-TW': '刪除標籤及筆記' },
      text: {
        zh: '删除 #{tag} 及此标签下的 {count} 条笔记',
        en: 'Delete the #{tag} and all MEMOs with this tag?',
        'zh-TW': '刪除 #{tag} 及此標籤下的 {count} 條筆記',
      },
      confirm: { zh: '确定删除', en: 'Delete', 'zh-TW': '確定刪除' },
      cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
      title1: { zh: '从笔记中移除标签', en: 'Remove Tag Only', 'zh-TW': '從筆記中移除標籤' },
      deleting: { zh: '删除中。', en: 'Deleting.', 'zh-TW': '刪除中。' },
      error: {
        zh: '当前无法完成该操作，请稍后或刷新页面再尝试',
        en: 'Unable to complete this action. Please try again later or refresh the page.',
        'zh-TW': '當前無法完成該操作，請稍後或重新整理頁面再嘗試',
      },
      error_syncing: {
        zh: '同步中，暂时不允许删除',
        en: 'Syncing in progress. Deletion is temporarily unavailable.',
        'zh-TW': '同步中，暫時不允許刪除',
      },
      undo: { zh: '撤销', en: 'Undo', 'zh-TW': '撤銷' },
    },
    delete_tag_only_messages: {
      text: {
        zh: '从所有笔记中移除 #{tag}',
        en: 'Remove #{tag} from all MEMOs',
        'zh-TW': '從所有筆記中移除 #{tag}',
      },
      success: { zh: '删除标签完成', en: 'Delete tag completed', 'zh-TW': '刪除標籤完成' },
    },
    only_delete_tag_messages: { confirm: { zh: '确定移除', en: 'Remove', 'zh-TW': '確定移除' } },

    move_up_messages: {
      title: { zh: '移到上一级', en: 'Move up one level', 'zh-TW': '移到上一級' },
      confirm: { zh: '确定移动', en: 'Move', 'zh-TW': '確定移動' },
      cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
      success: { zh: '已移动到 #{target}', en: 'Moved to #{target}', 'zh-TW': '已移動到 #{target}' },
      undone: {
        zh: '已撤销，改回 #{target}',
        en: 'Undone. Back to #{target}',
        'zh-TW': '已撤銷，改回 #{target}',
      },
      undo_waiting: {
        zh: '已收到撤销请求，正在等待同步完成…',
        en: 'Undo requested. Waiting for sync to finish…',
        'zh-TW': '已收到撤銷請求，正在等待同步完成…',
      },
    },
    move_to_messages: {
      title: { zh: '移动标签', en: 'Move tag', 'zh-TW': '移動標籤' },
      confirm: { zh: '确定移动', en: 'Move', 'zh-TW': '確定移動' },
      self: { zh: '不能移到自己下面', en: "Can't move under itself", 'zh-TW': '不能移到自己下面' },
      success: { zh: '已移动到 #{target}', en: 'Moved to #{target}', 'zh-TW': '已移動到 #{target}' },
      search: {
        zh: '搜索，或输入一个新的上级',
        en: 'Search, or type a new upper level',
        'zh-TW': '搜尋，或輸入一個新的上級',
      },
      top: { zh: '顶级（无上级）', en: 'Top level (no upper-level tag)', 'zh-TW': '頂級（無上級）' },
      create: {
        zh: '新建上级标签 #{parent}',
        en: 'Create parent tag #{parent}',
        'zh-TW': '新建上級標籤 #{parent}',
      },
      same: { zh: '当前位置', en: 'Already here', 'zh-TW': '現在就在這裡' },
      empty: { zh: '没找到', en: 'Nothing found', 'zh-TW': '沒找到' },
      invalid_empty: {
        zh: '上级标签不能为空，请检查开头、结尾或连续的 /',
        en: 'Parent tags cannot be empty. Check for leading, trailing, or repeated /.',
        'zh-TW': '上級標籤不能為空，請檢查開頭、結尾或連續的 /',
      },
      invalid_hash: {
        zh: '标签名称不能包含 #',
        en: 'Tag names cannot contain #',
        'zh-TW': '標籤名稱不能包含 #',
      },
    },
    move_summary: {
      current_tag: { zh: '当前标签', en: 'Current tag', 'zh-TW': '目前標籤' },
      after_move: { zh: '移动后', en: 'After move', 'zh-TW': '移動後' },
      impact: {
        zh: '更新 {count} 条笔记中的标签。',
        en: 'Update tags in {count} notes.',
        'zh-TW': '更新 {count} 條筆記中的標籤。',
      },
      impact_with_children: {
        zh: '将移动 {children} 个下级标签，并更新 {count} 条笔记的标签。',
        en: 'Move {children} lower-level tags and update tags in {count} notes.',
        'zh-TW': '同時移動 {children} 個下級標籤，更新 {count} 條筆記中的標籤。',
      },
      merge: {
        zh: '将与已有标签 {target} 合并，合并后无法撤销。',
        en: 'This merges with {target}. Merging cannot be undone.',
        'zh-TW': '將與已有標籤 {target} 合併，合併後無法撤銷。',
      },
    },
  },

  RenameTag: {
    link_text: { zh: '多级标签', en: 'more…', 'zh-TW': '多級標籤' },
    name: { zh: '标签名称', en: 'Tag name', 'zh-TW': '標籤名稱' },
    submit: { zh: '保存', en: 'Save', 'zh-TW': '保存' },
    desc: {
      zh: '使用 标签/次级标签 格式创建',
      en: 'How to use tag/sub-tag,',
      'zh-TW': '使用 標籤/次級標籤 格式創建',
    },
  },

  Icon: {
    search: { zh: '搜索图标', en: 'Search icons', 'zh-TW': '搜尋圖示' },
    random: { zh: '随机', en: 'Random', 'zh-TW': '隨機' },
    remove: { zh: '移除', en: 'Remove', 'zh-TW': '移除' },
    recent: { zh: '最近', en: 'Recent', 'zh-TW': '最近' },
    no_result: { zh: '没有结果', en: 'No result', 'zh-TW': '沒有結果' },
  },
})
