// Lists the chat kit's texts with their keys, for whoever translates them.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './run.mjs';
import { filesBelow } from './sources.mjs';

// A key, and after it its English text or, for plurals, the record that holds the texts.
const TEXT = /'[a-z]\w*\.[\w.]+'[,:]\s*(?:\{[^;]*?\}\)|'.*?'|".*?")/gs;

const texts = filesBelow('chat')
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .flatMap((file) => readFileSync(path.join(ROOT, file), 'utf8').match(TEXT) ?? [])
  .map((text) => text.replace(/\s+/g, ' '));
console.log([...new Set(texts)].sort().join('\n'));
