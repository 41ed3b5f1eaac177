/*
 * Words the consent notice shown around AI features: what is sent to third-party models, a warning
 * about mistakes, and the two buttons. The closing sentence is cut into pieces so that the two
 * document names can stand apart from the words around them.
 */
import { defineTexts } from './define'

/**
 * The pieces read in order: privacyPrefix, userAgreement, a middle, privacyPolicy, privacySuffix.
 * In Chinese the 《》 marks belong to the connecting pieces, not to the names, so changing one piece
 * can unbalance them. The English pieces have no spaces at their edges, so spacing must come from
 * where they are joined.
 */
export default defineTexts('components', {
  aiAgreement: {
    title: { zh: '关于 AI 功能', en: 'About AI Features', 'zh-TW': '關於 AI 功能' },
    paragraph1: {
      zh: '使用 AI 功能时，你的内容会发送给第三方大模型，用于相关理解和生成，不会用于模型训练。',
      en: 'When using AI features, your content is sent to third-party large language models for understanding and generation, and will not be used for model training.',
      'zh-TW': '使用 AI 功能時，你的內容會傳送給第三方大模型，用於相關理解和生成，不會用於模型訓練。',
    },
    /** Beside the first, where the service runs on the user's machine. */
    localService: {
      zh: '你现在用的是本机服务：它不调用大模型，什么都不会发送出去。',
      en: 'The service that you use now runs on your own machine: it calls no model, and nothing is sent.',
      'zh-TW': '你現在用的是本機服務：它不呼叫大模型，什麼都不會傳送出去。',
    },
    paragraph2: {
      zh: 'AI 有时也会出错，重要内容请再次核对。',
      en: 'AI can sometimes make mistakes. Please double-check important content.',
      'zh-TW': 'AI 有時也會出錯，重要內容請再次核對。',
    },
    privacyPrefix: { zh: '使用即表示同意《', en: 'By using, you agree to the', 'zh-TW': '使用即表示同意《' },
    userAgreement: { zh: '用户协议', en: 'Terms of Service', 'zh-TW': '使用者協議' },
    privacyMiddle: { zh: '》和《', en: 'and', 'zh-TW': '》和《' },
    privacyMiddleMobile: { zh: '》《', en: 'and', 'zh-TW': '》《' },
    privacyPolicy: { zh: '隐私政策', en: 'Privacy Policy', 'zh-TW': '隱私政策' },
    privacySuffix: { zh: '》。', en: '.', 'zh-TW': '》。' },
    cancel: { zh: '暂不使用', en: 'Not now', 'zh-TW': '暫不使用' },
    confirm: { zh: '立即使用', en: 'Use now', 'zh-TW': '立即使用' },
  },
})
