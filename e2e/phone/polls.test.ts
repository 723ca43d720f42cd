import { OPEN_POLL } from '../../server/testing/family';
import { familyChat } from '../harness/familyChat';
import { signIn, startServer } from './harness/journey';

test('a poll that arrives is voted on and commented', async () => {
  const server = await startServer();
  const { ann, ben, cid, newest } = await familyChat(server);
  await server.call(ben, 'createPoll', { cid, id: 'trip', poll: OPEN_POLL });
  await server.call(ben, 'sendMessage', { cid, id: 'trip', content: { poll_id: 'trip' } });
  const phone = await signIn(server, ann);
  await phone.openChat('Family');

  await phone.press('poll-vote-button');
  await phone.press('Add a comment');
  await phone.fill('poll-input-dialog-field', 'With a picnic');
  await phone.press('poll-input-dialog-send');
  await expect
    .poll(async () => (await newest())?.poll?.votes)
    .toMatchObject([{ user_id: ann.id }, { answer_text: 'With a picnic' }]);
  await phone.press('View 1 comment');
  await phone.sees('With a picnic');
  await phone.press('poll-results-close-button');
  await phone.press('View Results');
  await phone.sees('Option 1');
});
