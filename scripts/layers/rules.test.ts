import { findFault, importsOf } from './rules';

const faultsOf = (file: string, source: string) => importsOf(file, source).map(findFault);

test.each([
  ['app/Main.tsx', "import { Chat } from '../chat';"],
  ['chat/ui/Avatar.tsx', "import { useTheme } from '../theme/useTheme';"],
  ['chat/root/registry.ts', "import type { UiSlots } from '../ui/slots';"],
  ['chat/Chat.tsx', "export { Host } from './overlay/Host';"],
  ['clients/chat/send.test.ts', "import { startServer } from '../../server/testing';"],
  ['workbench/page.tsx', "import { family } from '../clients/chat/testing';"],
  ['workbench/page.tsx', "import { RetryBadge } from '../chat/testing/workbench';"],
])('%s may say %s', (file, source) => {
  expect(faultsOf(file, source)).toEqual([undefined]);
});

test.each([
  ['app/Main.tsx', "import {\n  a,\n  b,\n} from '../chat/ui/Avatar';", 'public entry chat/index.ts'],
  ['app/Main.tsx', "const server = await import('../server');", 'app/ may import'],
  ['platform/alert.ts', "import '../app/palette';", 'nothing of ours'],
  ['chat/ui/Avatar.tsx', "import { useTheme } from '..';", 'the module itself'],
  ['chat/ui/Avatar.tsx', "import { Message } from '../message/Message';", 'component registry'],
  ['clients/chat/store.ts', "import { useState } from 'react';", 'no view code'],
  ['app/Main.tsx', "import { family } from '../clients/chat/testing';", 'only tests'],
])('%s may not say %s', (file, source, advice) => {
  expect(faultsOf(file, source)).toEqual([expect.stringContaining(advice)]);
});
