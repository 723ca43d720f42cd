import { saved } from '../circle/circle';

let waiting: { chatId: string; userId?: string } | undefined;
let follower: { userId?: string; open: (chatId: string) => void } | undefined;

function lead() {
  if (!waiting || !follower) return;
  // Whoever was removed may be back as another person, who has other chats.
  if (waiting.userId === follower.userId) follower.open(waiting.chatId);
  waiting = undefined;
}

/** Takes the cid of a pressed notification. The press may have started the app, whose screens come later. */
export async function takePress(cid: string): Promise<void> {
  const [type, chatId] = cid.split(':');
  if (type !== 'messaging' || !chatId) return;
  waiting = { chatId, userId: (await saved.me())?.id };
  lead();
}

/** Gives the undo. */
export function followPressedChats(userId: string | undefined, open: (chatId: string) => void) {
  follower = { userId, open };
  lead();
  return () => {
    follower = undefined;
  };
}
