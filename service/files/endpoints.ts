export { downloadEndpoints } from './download'
export { uploadEndpoints } from './upload'
export { videoUploadEndpoints } from './videoUploads'
