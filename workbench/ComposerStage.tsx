/*
 * Shows a working message composer, in a chat made for it, in whatever state a page wants to
 * present. The stage adds the chat to the fake service and hands its id to `OpenChat`, which waits
 * for the channel and puts the chat's contexts around the composer without transitions. Inside
 * these, `Preparation` runs the page's `prepare` once everything is mounted.
 */
import { type PropsWithChildren, Suspense, useEffect, useState } from 'react';
import { View } from 'react-native';
import {
  AutoCompleteSuggestionList,
  Channel,
  type ChannelProps,
  MessageComposer,
  type MessageComposerAPIContextValue,
  noTransitions,
  useChannelContext,
  useMessageComposerAPIContext,
  WithAnimations,
} from '../chat';
import type { MessageComposer as Composer } from '../clients/chat';
import type { FakeService } from '../clients/chat/testing';
import { useFakeChannel, useFakeChat } from './fakeChat';
import { State } from './States';

export interface ComposerStageProps extends PropsWithChildren {
  chat?: Partial<Parameters<FakeService['addChat']>[0]>;
  /** Room above the composer, in which the suggestions show. */
  headroom?: number;
  name: string;
  /** Brings the composer into the state that is to be shown. */
  prepare?: (composer: Composer, api: MessageComposerAPIContextValue, service: FakeService) => void;
  props?: ChannelProps;
}

export const type = (text: string) => (composer: Composer) =>
  composer.textComposer.handleChange({ selection: { end: text.length, start: text.length }, text });

/** A working composer in a chat of its own. */
export function ComposerStage({ chat, children, headroom, name, prepare, props }: ComposerStageProps) {
  const { service } = useFakeChat();
  // Kept in state above the `Suspense`, so the id outlives the wait for the channel; made below
  // it, each new attempt to render could add one more chat. `chat` is spread last and can replace
  // the name and the members.
  const [cid] = useState(() => service.addChat({ name, with: ['ben', 'rose', 'otto', 'zoe'], ...chat }));
  return (
    <State edgeToEdge name={name}>
      <Suspense>
        <OpenChat cid={cid} props={props}>
          <Preparation prepare={prepare} />
          <View style={{ height: headroom, justifyContent: 'flex-end' }}>
            <AutoCompleteSuggestionList />
          </View>
          <MessageComposer />
          {children}
        </OpenChat>
      </Suspense>
    </State>
  );
}

/**
 * Calls `useFakeChannel` below the stage's own `Suspense`, so only this composer is held back
 * while its chat loads, not the other states of the page.
 */
function OpenChat({ children, cid, props }: PropsWithChildren<{ cid: string; props?: ChannelProps }>) {
  return (
    <WithAnimations overrides={noTransitions}>
      <Channel channel={useFakeChannel(cid)} {...props}>
        {children}
      </Channel>
    </WithAnimations>
  );
}

/**
 * Renders nothing. It is a component so that it can stand inside `Channel` and read the composer's
 * contexts, which `ComposerStage` itself is outside of.
 */
function Preparation({ prepare }: Pick<ComposerStageProps, 'prepare'>) {
  const { channel } = useChannelContext();
  const api = useMessageComposerAPIContext();
  const { service } = useFakeChat();
  // Runs again when `prepare` changes its identity, so an inline function is applied anew whenever
  // the page renders.
  useEffect(() => prepare?.(channel.messageComposer, api, service), [api, channel, prepare, service]);
  return null;
}
