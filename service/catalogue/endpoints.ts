export { emojiEndpoints } from './emojis'
