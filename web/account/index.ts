export { default as BindWxDialog } from './wechat/BindWxDialog.vue'
export { useThirdPartyStore } from './wechat/thirdParty'
