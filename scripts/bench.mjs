// `npm run bench [-- NAME … --engines webkit,chromium --sizes 1000,100000]`: prints one JSON object a line.
import { parseArgs } from 'node:util'
import { benches } from '../bench/index.mjs'
import { installNodePackages, installTestPackages } from './prepare.mjs'
import { endWithNpm } from './programs.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    engines: { type: 'string', default: 'webkit,chromium' },
    sizes: { type: 'string', default: '1000,10000,100000' },
  },
})
const names = positionals.length ? positionals : Object.keys(benches)
const unknown = names.filter((name) => !(name in benches))
if (unknown.length) {
  console.error(`There is no bench "${unknown.join('", "')}". There are: ${Object.keys(benches).join(', ')}`)
  process.exit(2)
}

endWithNpm()
// Other tools read the results: whatever else is said goes elsewhere.
const print = console.log
console.log = console.error
if (!installNodePackages() || !installTestPackages()) process.exit(1)

for (const name of names) {
  const { default: measure } = await benches[name]()
  await measure({
    engines: values.engines.split(','),
    sizes: values.sizes.split(',').map(Number),
    report: (line) => print(JSON.stringify(line)),
  })
}
