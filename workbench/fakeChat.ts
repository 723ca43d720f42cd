import { createContext, use } from 'react';
import type { ChatChannel } from '../clients/chat';
import { connectFakeClient, FAMILY_CID, type FakeChatSetup } from '../clients/chat/testing';

/** A real client on the made-up service. `open` gives the same promise each time, so a page can wait for it. */
export async function connectFakeChat(): Promise<FakeChatSetup> {
  const chat = await connectFakeClient();
  const opened = new Map<string, Promise<ChatChannel>>();
  function open(cid = FAMILY_CID) {
    const channel = opened.get(cid) ?? chat.open(cid);
    opened.set(cid, channel);
    return channel;
  }
  return { ...chat, open };
}

export const FakeChatContext = createContext<FakeChatSetup | undefined>(undefined);

/** The page's client, and the service with which a page lets the other people act. */
export function useFakeChat(): FakeChatSetup {
  const chat = use(FakeChatContext);
  if (!chat) throw new Error('useFakeChat is for the pages of the workbench.');
  return chat;
}

/** A watched chat, by default the family's group. The page shows once it is loaded. */
export const useFakeChannel = (cid?: string) => use(useFakeChat().open(cid));
