import { renderToStaticMarkup } from 'react-dom/server';
import { flushSync, renderHook } from '../../testing';
import { useTranslationContext } from '../i18n/TranslationContext';
import { useAttachmentPickerState } from '../state-hooks/useAttachmentPickerState';
import { AttachmentPickerProvider, useAttachmentPickerContext } from './AttachmentPickerContext';
import { useBottomSheetContext } from './BottomSheetContext';
import { type ChannelContextValue, ChannelProvider, useChannelContext } from './ChannelContext';
import { useChannelsContext, useRowSettings } from './ChannelsContext';
import { useChatContext } from './ChatContext';
import { useMessageComposerAPIContext, useMessageComposerContext } from './MessageComposerContext';
import { useMessageContext } from './MessageContext';
import { useMessageOverlayRuntimeContext, useMessageOverlayTargetContext } from './MessageOverlayContexts';
import { useMessagesContext } from './MessagesContext';
import { useOwnCapabilitiesContext } from './OwnCapabilitiesContext';
import { useThreadContext } from './ThreadContext';
import { useThreadsContext } from './ThreadsContext';

function Reader({ useValue }: { useValue: () => unknown }) {
  useValue();
  return null;
}

test.each(
  Object.entries({
    useAttachmentPickerContext,
    useBottomSheetContext,
    useChannelContext,
    useChannelsContext,
    useChatContext,
    useMessageComposerAPIContext,
    useMessageComposerContext,
    useMessagesContext,
    useOwnCapabilitiesContext,
    useThreadsContext,
    useTranslationContext,
  }),
)('%s fails outside its provider, and names itself', (name, useValue) => {
  expect(() => renderToStaticMarkup(<Reader useValue={useValue} />)).toThrow(
    `The ${name} hook was called outside`,
  );
});

test("a chat's row outside a list names what is missing", () => {
  expect(() => renderToStaticMarkup(<Reader useValue={useRowSettings} />)).toThrow('ChannelList component');
});

test('any provided record counts, even an empty one', () => {
  const value = {} as ChannelContextValue;
  const { result } = renderHook(useChannelContext, {
    wrapper: (props) => <ChannelProvider {...props} value={value} />,
  });

  expect(result.current).toBe(value);
});

test('the parts of a message can be drawn outside any message or thread', () => {
  const { result } = renderHook(() => [
    useMessageContext().message,
    useThreadContext().thread,
    useMessageOverlayRuntimeContext().overlayActive,
    useMessageOverlayTargetContext(),
  ]);

  expect(result.current).toEqual([undefined, undefined, false, false]);
});

test("the picker's provider keeps one store and one record, and its readers follow the open pane", () => {
  const { rerender, result } = renderHook(
    () => ({ picker: useAttachmentPickerContext(), ...useAttachmentPickerState() }),
    {
      wrapper: AttachmentPickerProvider,
    },
  );
  const { picker } = result.current;
  expect(picker).toMatchObject({ bottomInset: 0, topInset: 0 });

  rerender();
  flushSync(() => picker.attachmentPickerStore.setSelectedPicker('files'));
  flushSync(() => picker.attachmentPickerStore.setSelectedPicker('files'));

  expect(result.current.picker).toBe(picker);
  expect(result).toMatchObject({ current: { selectedPicker: 'files' }, draws: 3 });
});
