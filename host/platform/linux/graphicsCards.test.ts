/*
 * Checks which WebKit variables drawingVariables picks for a list of driver names.
 */
import { expect, test } from 'vitest'
import { drawingVariables } from './graphicsCards'

const WITHOUT_CARD = { WEBKIT_DISABLE_DMABUF_RENDERER: '1' }
const BY_MEMORY = { WEBKIT_DMABUF_RENDERER_FORCE_SHM: '1' }

// An empty list counts as no card, since every() holds for it. One real driver beside a virtual
// one is enough to draw normally, while nvidia decides even beside i915.
test.each([
  ['no card', [], WITHOUT_CARD],
  ['VMware and VirtualBox', ['vmwgfx'], WITHOUT_CARD],
  ['QEMU', ['virtio-pci'], WITHOUT_CARD],
  ['Windows with its part for Linux', ['faux_driver'], WITHOUT_CARD],
  ['a virtual machine that was given a real card', ['virtio-pci', 'amdgpu'], {}],
  ['Intel', ['i915'], {}],
  ["NVIDIA with the kernel's driver", ['nouveau'], {}],
  ['NVIDIA with its own driver', ['nvidia'], BY_MEMORY],
  ['a laptop with Intel and NVIDIA', ['i915', 'nvidia'], BY_MEMORY],
])('windows show their pages on %s', (_, drivers, variables) => {
  expect(drawingVariables(drivers)).toEqual(variables)
})
