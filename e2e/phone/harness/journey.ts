import { rmSync } from 'node:fs';
import { onTestFinished } from 'vitest';
import {
  startTestServer,
  type TestPerson,
  type TestServer,
  type TestServerOptions,
} from '../../../server/testing';
import { Line } from '../../harness/Line';
import { Device } from './Device';
import { Phone, TEXT_BOX } from './Phone';

/** A fresh server that lasts for the calling test. */
export async function startServer(options?: TestServerOptions) {
  const server = await startTestServer(options);
  onTestFinished(() => server.close());
  return server;
}

/** A new phone on the welcome screen, for the calling test. An error or a warning on it fails that test. */
export async function startPhone(server: TestServer, name: string, setUp?: Partial<Device>) {
  const line = await Line.to(server.port);
  onTestFinished(() => line.close());
  const phone = new Phone(name, Object.assign(new Device(line), setUp));
  onTestFinished(() => {
    phone.app.end();
    const { documents, faults } = phone.device;
    rmSync(new URL(documents), { recursive: true });
    if (faults.length > 0)
      throw new Error(`Faults on the phone of ${name}:\n${[...new Set(faults)].join('\n')}`);
  });
  return phone;
}

/** A new phone on the home page of someone the server knows. */
export async function signIn(server: TestServer, account: TestPerson, setUp?: Partial<Device>) {
  const [admin, phone] = await Promise.all([server.admin(), startPhone(server, account.name, setUp)]);
  if (account.id === admin.id) {
    await phone.press('I am the admin');
    await phone.fill('Setup key', server.setupKey);
    await phone.fill('Your name', account.name);
  } else {
    const { code } = await server.api('code', admin.session, { id: account.id });
    await phone.press('I have a code for my account');
    await phone.fill('Code', code);
  }
  await phone.press('Sign in');
  await phone.isHome();
  return phone;
}

/** A new phone that shows a chat with all the kit's defaults, in place of the app. */
export async function openKit(
  server: TestServer,
  { name, session }: TestPerson,
  cid: string,
  library?: object[],
) {
  const phone = await startPhone(server, name, { host: { cid, session }, library });
  await phone.sees(TEXT_BOX);
  return phone;
}
