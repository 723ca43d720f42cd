import { useContext } from 'react';
import type { MessageComposerState } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { MessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useStateStore } from '../../root/useStateStore';
import { MemoizedReply, type ReplyWithContextProps } from './ReplyBlock';
import { ReplyComposerAnnouncer } from './ReplyComposerAnnouncer';

export type ReplyProps = Partial<ReplyWithContextProps> & Pick<ReplyWithContextProps, 'mode'>;

export const messageComposerStateStoreSelector = ({ quotedMessage }: MessageComposerState) => ({
  quotedMessage,
});

/** Stands for another message: the one that a bubble quotes, or the one that is being answered or edited. */
export function Reply(props: ReplyProps) {
  const { isMyMessage, message } = useMessageContext();
  if (!message) return <ComposerReply {...props} />;
  const context = { isParentMessageMine: isMyMessage, message, quotedMessage: message.quoted_message };
  return <ResolvedReply {...withInputs(context, props)} />;
}

// Apart from the bubbles' form, so that no bubble listens to the composer.
function ComposerReply(props: ReplyProps) {
  const { messageComposer } = useContext(MessageComposerContext);
  const quoted = useStateStore(messageComposer?.state, messageComposerStateStoreSelector);
  return <ResolvedReply {...withInputs({ quotedMessage: quoted?.quotedMessage }, props)} />;
}

function ResolvedReply(props: ReplyProps) {
  const { mode, onDismiss, quotedMessage } = props;
  const { userId } = useChatContext().client;
  if (!quotedMessage) return null;
  const isMyMessage = props.isMyMessage ?? quotedMessage.user?.id === userId;
  return (
    <>
      {onDismiss && <ReplyComposerAnnouncer message={quotedMessage} mode={mode} />}
      <MemoizedReply
        {...props}
        isMyMessage={isMyMessage}
        isParentMessageMine={props.isParentMessageMine ?? isMyMessage}
      />
    </>
  );
}
