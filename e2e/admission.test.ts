/*
 * Plays the life of a membership on several devices: asking, being let in or declined, a code for
 * a second device, removal and signing out. An admin acts on the People page, and the other
 * person's device is then brought to the front to show the outcome. The last two tests cut the
 * network, once for the whole device and once for the server's API alone.
 */
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';

const SIGNED_OUT = 'You were signed out. Ask to join again.';
const WELCOME = 'Type your name and ask to join.';

const vinto = setUpJourney();
/**
 * The rows carry buttons of the same names, so a press has to be narrowed to the row of one
 * person.
 */
const rowOf = (admin: Person, name: string) => admin.page.getByRole('listitem').filter({ hasText: name });

test('a family sets up, lets someone in, hands out a code, removes and signs out', async () => {
  const [ann, ben, bensTablet] = await Promise.all([
    vinto.person('Ann'),
    vinto.person('Ben', { touch: true }),
    vinto.person('Ben', { dark: true }),
  ]);

  await ann.signInAsAdmin('a guess');
  await ann.sees('That setup key is wrong.');
  // The spaces around the key are deliberate: a key pasted with blanks must still be accepted.
  await ann.fill('Setup key', ` ${vinto.server.setupKey} `);
  await ann.press('Sign in');
  await ann.isHome();

  await ben.askToJoin();
  await ben.sees('Waiting to be admitted');
  await ann.press('People');
  await ann.press('Accept', rowOf(ann, 'Ben'));
  await ann.sees('In Vinto');
  await ben.comeToFront();
  await ben.isHome();
  await ben.seesNo('People');
  await ben.page.reload();
  await ben.isHome();

  await ann.press('Code', rowOf(ann, 'Ben'));
  await ann.sees('Code for Ben');
  // The paragraph holds more than the code; its first line is what Ben types on the tablet.
  const [code] = (await ann.alert.getByRole('paragraph').innerText()).split('\n');
  await ann.answer('OK');
  await bensTablet.signInWithCode(code!);
  await bensTablet.press('Settings');
  await bensTablet.sees(/Ben/);

  await ann.press('Remove', rowOf(ann, 'Ben'));
  await ann.answer('Remove');
  await ann.seesNo('Ben');
  // Removal ends the membership and not one session, so both of his devices must be signed out.
  for (const device of [ben, bensTablet]) {
    await device.comeToFront();
    await device.sees(SIGNED_OUT);
  }

  await ann.press('Back');
  await ann.press('Settings');
  await ann.press('Sign out');
  await ann.sees('You will need your setup key to get back in.');
  await ann.answer('Sign out');
  await ann.sees(WELCOME);
  await ann.page.reload();
  await ann.sees(WELCOME);
});

test('someone who is declined can start again', async () => {
  const [[ann], eve] = await Promise.all([vinto.family(['Ann']), vinto.person('Eve')]);
  await eve.askToJoin();
  await eve.sees('Waiting to be admitted');
  await ann.press('People');
  await ann.press('Decline', rowOf(ann, 'Eve'));
  await ann.seesNo('Eve');

  await eve.comeToFront();
  await eve.sees('Not let in');
  await eve.press('Start again');
  await eve.sees(WELCOME);
});

test('without a network a request says so and can be repeated, and signing out still works', async () => {
  const [[, cleo], dan] = await Promise.all([vinto.family(['Ann', 'Cleo']), vinto.person('Dan')]);
  await dan.sees(WELCOME);
  // The page has to be loaded before the network goes, or there would be no form to send.
  await dan.goOffline();
  await dan.askToJoin();
  await dan.sees('No connection. Check your internet and try again.');
  await dan.goOnline();
  // Nothing is typed again: the name must have outlived the failed request.
  await dan.press('Ask to join');
  await dan.sees('Waiting to be admitted');

  await cleo.goOffline({ unnoticed: true });
  await cleo.press('Settings');
  await cleo.press('Sign out');
  await cleo.answer('Sign out');
  await cleo.sees(WELCOME);
});

test('a member who starts while the server is out of reach gets in by themselves once it answers', async () => {
  const finn = await vinto.signIn(await vinto.server.admit('Finn'));
  // Only the API is cut off, so the reload still brings the page itself.
  await finn.page.route('**/api/**', (request) => request.abort());
  await finn.page.reload();
  await finn.sees('Settings');
  await finn.sees('No connection. Check your internet and try again.');
  // No press follows; the app has to try again by itself.
  await finn.page.unrouteAll();
  await finn.isHome();
});
