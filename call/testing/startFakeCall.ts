import { onTestFinished } from 'vitest';
import { videoLoggerSystem } from '../../clients/call';
import { createFakeCall, type FakeCallScene } from '../../clients/call/testing';

/** A made-up call that lasts for the calling test. `render` takes the result as it is. */
export async function startFakeCall(scene?: FakeCallScene) {
  const fake = await createFakeCall(scene);
  onTestFinished(() => fake.client.disconnectUser());
  return fake;
}

/** Collects what is logged until the test ends, as "level: text". */
export function collectLog(): string[] {
  const lines: string[] = [];
  onTestFinished(videoLoggerSystem.setSink((level, _name, text) => lines.push(`${level}: ${text}`)));
  return lines;
}
