import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { MessageContextValue } from '../../root/contexts/MessageContext';
import type { MessageContentType } from '../../root/contexts/MessagesContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { MessageTextContainer } from '../text/MessageTextContainer';
import { PollBlock } from './PollBlock';
import { QuotedReply } from './QuotedReply';

/** Text brings its own room above, so it takes back the gap between blocks. */
const TEXT_UNDER_A_BLOCK = { textContainer: { marginTop: -primitives.spacingXs } };

interface ContentBlockProps {
  content: MessageContextValue;
  isFirst: boolean;
  name: MessageContentType;
}

/** One block of a bubble. A name that it does not know draws nothing. */
export function ContentBlock({ content, isFirst, name }: ContentBlockProps) {
  const { Attachment, FileAttachmentGroup, Gallery, MessageLocation, StreamingMessageView } =
    useComponentsContext();
  const { isMessageAIGenerated } = useChatContext();
  const { message, otherAttachments } = content;

  switch (name) {
    case 'quoted_reply':
      return <QuotedReply content={content} />;
    case 'gallery':
      return (
        <Box>
          <Gallery images={content.images} videos={content.videos} />
        </Box>
      );
    case 'files':
      return <FileAttachmentGroup />;
    case 'poll':
      return <PollBlock message={message} />;
    case 'ai_text':
      if (!isMessageAIGenerated(message)) return null;
      // Where it stands in for the text block, it sits as that would. A recycled row must not type out its next message.
      return (
        <Box style={content.messageContentOrder.includes('text') && TEXT_UNDER_A_BLOCK.textContainer}>
          <StreamingMessageView key={message.id} />
        </Box>
      );
    case 'attachments':
      // biome-ignore lint/suspicious/noArrayIndexKey: attachments have no id, and keep their order
      return otherAttachments.map((attachment, index) => <Attachment attachment={attachment} key={index} />);
    case 'location':
      return MessageLocation && <MessageLocation message={message} />;
    case 'text':
      // The text of a card with buttons is the command that made the card.
      if (otherAttachments[0]?.actions || isMessageAIGenerated(message)) return null;
      return <MessageTextContainer styles={isFirst ? undefined : TEXT_UNDER_A_BLOCK} />;
    default:
      name satisfies never;
      return null;
  }
}
