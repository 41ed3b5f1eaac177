// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { appAddressOf } from './appAddress'
import { installerPath } from './redirects'
import { isSheetPopup } from './sheetPopup'

// A slug wins over a tag, and a tag over a source. The slash in a tag is encoded, so it stays one
// path segment. 'constructor' would find an inherited member in a plain object; the Map misses and
// leads home.
test.each([
  [{ slug: 'aB3', tag: 'tea', source: null }, 'kovra://memo/aB3'],
  [{ tag: 'a/b c', source: 'notify' }, 'kovra://tag/a%2Fb%20c'],
  [{ source: 'wechat' }, 'kovra://wechat_input'],
  [{ source: 'constructor' }, 'kovra://home'],
])('the phone app opens %j at %s', (shown, address) => expect(appAddressOf(shown)).toBe(address))

// The malformed version is replaced in both the folder and the file name.
test.each([
  ['mac-m1-latest', '1.2.3', '/v1.2.3/kovra-1.2.3-M%E8%8A%AF%E7%89%87.dmg'],
  ['win-latest', '1.2.3/../x', '/v5.26.111/kovra%E4%BE%BF%E7%AC%BA-5.26.111-x64.exe'],
  ['linux', '1.2.3', null],
])('the installer for %s in version %s', (platform, version, path) =>
  expect(installerPath(platform, version)).toBe(path),
)

// The platform counts only together with the source 'feedback'.
test.each([
  [{ dialog: '1' }, true],
  [{ source: 'feedback', platform: 'iOS 17' }, true],
  [{ source: 'feedback' }, false],
  [{ source: 'stat', hide_menu: '1' }, false],
])('%j is a sheet of the phone app: %s', (query, isPopup) => expect(isSheetPopup(query)).toBe(isPopup))
