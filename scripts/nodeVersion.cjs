// Older versions of Node.js can't read our other files, so package.json lets this one run before them.
const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(
    `kovra needs Node.js 20.19 or newer. This is ${process.version}: https://nodejs.org has newer ones.`,
  )
  process.exit(1)
}
