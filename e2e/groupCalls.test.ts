import { WITH_RELAY } from './harness/callProbes';
import { callers, connect, hearsVoices, isFree, SLOW_CAMERA, seesMoving } from './harness/calls';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney(WITH_RELAY, SLOW_CAMERA);

test('three and then four people see and hear each other, and go on when the caller leaves', async () => {
  const [ann, ben, cleo, dan] = await callers(vinto, ['Ann', 'Ben', 'Cleo', 'Dan']);
  const allMeet = (...people: (typeof ann)[]) =>
    Promise.all(
      people.flatMap((person) => {
        const others = people.filter((other) => other !== person);
        return [hearsVoices(person, others.length), ...others.map((other) => seesMoving(person, other))];
      }),
    );
  await connect('Video call', ann, ben, cleo);
  await allMeet(ann, ben, cleo);
  await dan.press('Accept call');
  await allMeet(ann, ben, cleo, dan);

  await ann.press('Hang up');
  await isFree(ann);
  await allMeet(ben, cleo, dan);
  // Four phones that encode and decode in software share one machine.
}, 240_000);
