import { setUpJourney } from '../../harness/journey';
import { beginOutage } from '../../harness/outage';
import type { LastingEngine } from './journey';
import { LARGE_BYTES, LONG, openLastingChat, PATIENTLY, photoFile } from './lastingChat';

/** Each browser has a file of its own, since they take minutes and can run side by side. */
export function testOutlasting(engine: LastingEngine) {
  const vinto = setUpJourney();

  test.skipIf(engine.isMissing)(
    'what waits for the connection outlasts the browser, twice',
    async () => {
      const [small, large] = [await photoFile('teal'), await photoFile('gold', LARGE_BYTES)];
      const { cleo, ...chat } = await openLastingChat(engine, vinto.server);
      const expected: string[] = [];

      for (const turn of [1, 2]) {
        await chat.said(`Towls ${turn}`);
        await chat.said(`Wrong ${turn}`);
        const endOutage = await beginOutage(vinto.server);
        await chat.corrects(`Towls ${turn}`, ', or towels');
        await chat.deletes(`Wrong ${turn}`);
        await chat.writes(`First ${turn}`);
        await chat.sendsPhoto(small.file);
        await chat.sendsPhoto(large.file);
        await chat.speaks();
        await chat.writes(`Last ${turn}`);
        await chat.choosesPhoto(small.file);
        await chat.choosesPhoto(large.file, 2);
        await chat.halfTypes(`Then ${turn}`);
        await expect.poll(chat.keptFiles, PATIENTLY).toBe(2);

        await cleo.leave('close');
        await cleo.comeBack();
        await cleo.sees('Settings');
        await cleo.leave('kill');
        await endOutage();
        await cleo.comeBack();
        expected.push(`Towls ${turn}, or towels`, `First ${turn}`, small.digest, large.digest);
        expected.push('voiceRecording', `Last ${turn}`);
        await expect.poll(chat.arrived, PATIENTLY).toEqual(expected);

        await cleo.press('Family');
        await expect.poll(chat.inBox, PATIENTLY).toBe(`Then ${turn}`);
        await expect.poll(chat.photosInBox, PATIENTLY).toBe(2);
        await cleo.press('Send');
        expected.push(`Then ${turn}`, small.digest, large.digest);
        await expect.poll(chat.arrived, PATIENTLY).toEqual(expected);
      }
    },
    LONG,
  );
}
