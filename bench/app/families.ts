import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { WITH_RELAY } from '../../e2e/harness/callProbes';
import { type Member, type Vinto, withVinto } from '../../e2e/harness/Vinto';
import { fingerprint, ROOT } from '../../scripts/run.mjs';
import { seedFamily } from '../../scripts/seed/seedFamily';
import type { TestPerson } from '../../server/testing';
import { installProbes } from './page';

export const FAMILIES = {
  threePeople: { people: 3, chats: 1, messages: 20 },
  manyChats: { people: 12, chats: 500, messages: 5000 },
  longHistory: { people: 12, chats: 1, messages: 100_000 },
};

export type FamilyName = keyof typeof FAMILIES;

export interface Stage {
  vinto: Vinto;
  /** The admin, on the home page of a phone's browser. */
  reader: Member;
  /** Everyone, the admin first. */
  people: TestPerson[];
}

const SEEDED_FROM = ['scripts/seed/content.ts', 'scripts/seed/seedFamily.ts', 'server/core/migrations.ts'];
/** What everyone has read goes after 12 hours. */
const GOOD_FOR_MS = 10 * 3600 * 1000;

/** Seeds once, and again only when the seed has aged or would come out differently. */
async function seeded(name: FamilyName): Promise<{ dataFolder: string; people: TestPerson[] }> {
  const dataFolder = path.join(ROOT, 'out', 'bench', name);
  const noteFile = `${dataFolder}.json`;
  const stamp = fingerprint(SEEDED_FROM, FAMILIES[name]);
  const note = existsSync(noteFile) && JSON.parse(readFileSync(noteFile, 'utf8'));
  if (note?.stamp === stamp && Date.now() < note.goodUntil) return { dataFolder, people: note.people };

  console.log(`Seeding ${FAMILIES[name].messages} messages, which later runs use again…`);
  for (const stale of [noteFile, dataFolder]) rmSync(stale, { force: true, recursive: true });
  const people = await seedFamily({ dataFolder, ...FAMILIES[name] });
  writeFileSync(noteFile, JSON.stringify({ goodUntil: Date.now() + GOOD_FOR_MS, people, stamp }));
  return { dataFolder, people };
}

/** Runs `measure` on a copy of the family, so that no scenario sees what another has written. */
export async function withFamily(name: FamilyName, measure: (stage: Stage) => Promise<void>) {
  const { dataFolder: original, people } = await seeded(name);
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-bench-'));
  try {
    cpSync(original, dataFolder, { recursive: true });
    await withVinto(
      async (vinto) => {
        await Promise.all(people.map((person) => vinto.server.refresh(person)));
        const reader = await vinto.signIn(await vinto.server.admin(people[0]?.name), { touch: true });
        // As on a phone, no pointer rests over the rows.
        await reader.page.mouse.move(0, 0);
        await installProbes(reader.page.context());
        await reader.page.reload();
        await reader.isHome();
        await measure({ people, reader, vinto });
      },
      { dataFolder, ...WITH_RELAY },
    );
  } finally {
    rmSync(dataFolder, { force: true, recursive: true });
  }
}
