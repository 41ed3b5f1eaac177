export { default as PhoneSketch } from './guide/PhoneSketch.vue'
