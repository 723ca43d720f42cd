import path from 'node:path/posix';

const CLIENT_LAYERS = [
  'platform',
  'common',
  'chat',
  'call',
  'clients/chat',
  'clients/call',
  'clients/protocol',
];

/** What each layer may import. Folders that are not named here (`bench`, `e2e`, `scripts`) may import anything. */
const LAYERS: Record<string, string[]> = {
  platform: [],
  common: [],
  'clients/protocol': [],
  'clients/shared': ['clients/protocol'],
  'clients/chat': ['clients/protocol', 'clients/shared'],
  'clients/call': ['clients/protocol', 'clients/shared'],
  server: ['clients/protocol'],
  chat: ['platform', 'common', 'clients/chat'],
  call: ['platform', 'common', 'clients/call'],
  app: CLIENT_LAYERS,
  workbench: [...CLIENT_LAYERS, 'app'],
};

/** Inside the chat kit a later folder builds on earlier ones; the files directly in `chat/` join them all. */
const KIT_FOLDERS = [
  'root',
  'theme',
  'ui',
  'channel-list',
  'channel',
  'polls',
  'message',
  'composer',
  'adapters',
  'attachments',
  'overlay',
  'channel-details',
  'offline',
];

const VIEW_PACKAGES = /^(react|expo|@react-native)/;

export interface Import {
  /** The importing file, from the repository's root. */
  file: string;
  specifier: string;
  typeOnly: boolean;
}

const layerOf = (file: string) => Object.keys(LAYERS).find((layer) => `${file}/`.startsWith(`${layer}/`));
const isTestSupport = (file: string) => /(^|\/)testing(\/|$)/.test(file);
const isTest = (file: string) => /\.test\.tsx?$/.test(file) || isTestSupport(file);

function kitRank(file: string) {
  const rank = KIT_FOLDERS.indexOf(file.split('/')[1] ?? '');
  return rank === -1 ? KIT_FOLDERS.length : rank;
}

function faultInside(layer: string, target: string, { file, typeOnly }: Import) {
  if (isTest(file)) return undefined;
  if (target === layer) return `inside ${layer}/ import the module itself, not the layer's entry`;
  if (layer === 'chat' && !typeOnly && kitRank(target) > kitRank(file)) {
    return 'that is later in the kit: reach it through the component registry, or move what is shared down';
  }
  return undefined;
}

function faultAcross(layer: string, target: string, { file }: Import) {
  const other = layerOf(target);
  if (!other) return isTest(file) || isTestSupport(target) ? undefined : `${target} belongs to no layer`;
  if (!isTest(file) && !LAYERS[layer]?.includes(other)) {
    return `${layer}/ may import ${LAYERS[layer]?.join(', ') || 'nothing of ours'}`;
  }
  if ([other, `${other}/testing`, `${other}/testing/workbench`].includes(target)) return undefined;
  return `import it from the public entry ${other}/index.ts`;
}

/** Says what is wrong with an import and where the right place is, or nothing for a sound one. */
export function findFault(found: Import): string | undefined {
  const { file, specifier } = found;
  const layer = layerOf(file);
  if (!layer) return undefined;
  if (!specifier.startsWith('.')) {
    const drawsNothing = layer === 'server' || layer.startsWith('clients/');
    return drawsNothing && !isTest(file) && VIEW_PACKAGES.test(specifier)
      ? `${layer}/ holds no view code: it belongs in chat/ or platform/`
      : undefined;
  }
  const target = path.join(path.dirname(file), specifier).replace(/\/(index)?$/, '');
  if (isTestSupport(target) && !isTest(file) && layer !== 'workbench') {
    return 'only tests and the workbench import from a testing folder';
  }
  return layerOf(target) === layer ? faultInside(layer, target, found) : faultAcross(layer, target, found);
}

const IMPORT =
  /^(?:import|export)\s+(type\s)?(?:[^'";]*?\sfrom\s+)?'([^']+)'|\b(?:import|require)\('([^']+)'\)/gm;

/** The formatter has run, so imports have one shape and a pattern finds them. */
export function importsOf(file: string, source: string): Import[] {
  return [...source.matchAll(IMPORT)].map(([, type, named, called]) => ({
    file,
    specifier: named ?? called ?? '',
    typeOnly: type !== undefined,
  }));
}
