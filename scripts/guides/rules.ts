import path from 'node:path/posix';

export interface Sources {
  /** Every file and folder of the repository, from its root. */
  paths: string[];
  /** All code in one text. */
  code: string;
  /** The commands of package.json. */
  commands: string[];
}

const LINK = /\]\(([^)#:]+)(?:#[^)]*)?\)/g;
const CODE_BLOCK = /^```.*?^```/gms;
const CODE = /`([^`\n]+)`/g;
const COMMAND = /npm run ([\w:]+)/g;
const PATH = /^\w[\w.-]*(?:\/[\w.-]+)*\/?$/;
const ENDING = /(?:\.\w+)+$/;
/** Made by commands, so that a fresh clone lacks it. */
const MADE = /^(?:android|data|dist|out)\//;
// A plain word, such as `left`, says too little to be looked for.
const NAME = /(?<![\w-])(?=\w*[a-z\d][A-Z]|[A-Z]+_|[A-Z]\w*[a-z])\w+/g;

const isPath = (text: string) => PATH.test(text) && /\/|\.(?:tsx?|m?js|md)$/.test(text);

const hasWord = (text: string, word: string) => new RegExp(`(?<!\\w)${word}(?!\\w)`).test(text);

/** Guides name a module without its ending, and a file of their own folder's tree without the way to it. */
const isThere = (text: string, { paths, code }: Sources) =>
  MADE.test(text) ||
  (isPath(text) ? code.includes(text) : hasWord(code, text)) ||
  paths.some((known) => `/${known}`.endsWith(`/${text.replace(/\/$/, '')}`));

/** What a guide names and the repository doesn't have. */
export function findMissing(file: string, guide: string, sources: Sources): string[] {
  const links = [...guide.matchAll(LINK)].map(([, to = '']) => path.join(path.dirname(file), to));
  const spans = [...guide.replace(CODE_BLOCK, '').matchAll(CODE)].map(([, span = '']) => span);
  const names = spans.flatMap((span) => (isPath(span) ? [span] : (span.match(NAME) ?? [])));
  const commands = [...guide.matchAll(COMMAND)].map(([, name = '']) => name);
  return [
    ...links.filter((link) => !sources.paths.includes(link.replace(/\/$/, ''))),
    ...names.filter((name) => !isThere(name, sources)),
    ...commands.filter((name) => !sources.commands.includes(name)),
  ];
}

/** Which settings the code reads and the guide for admins leaves out. */
export const findUntold = (code: string, guide: string): string[] =>
  [...new Set(code.match(/VINTO_\w+/g))].filter((name) => !hasWord(guide, name));

/** With its folders, and also as a guide writes a module: without the ending. */
export const pathsOf = (file: string): string[] => [
  file.replace(ENDING, ''),
  ...file.split('/').map((_, at, parts) => parts.slice(0, at + 1).join('/')),
];
