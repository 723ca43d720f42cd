import type { PollState } from '../../../clients/chat';
import type { IconComponent } from '../../ui/icons/IconProps';
import { useComponentsContext } from '../components/ComponentsContext';
import { useChatContext } from '../contexts/ChatContext';
import { useTranslationContext } from '../i18n/TranslationContext';
import { getTranslatedText } from '../i18n/translatedMessage';
import { useStateStore } from '../useStateStore';
import { getPreviewIconName, getPreviewText, type PreviewedMessage } from './previewRules';

interface Options {
  message?: PreviewedMessage | null;
}

/** The icon that stands for the message where it is shown in one line. */
export function useMessagePreviewIcon({ message }: Options): IconComponent | undefined {
  const { icons } = useComponentsContext();
  const name = getPreviewIconName(message ?? {});
  return name && icons[name];
}

const selectName = ({ name, name_i18n }: PollState) => ({ name, name_i18n });

/** The message in one line; nothing for a single file without a title. */
export function useMessagePreviewText({ message }: Options): string | undefined {
  const { t, userLanguage } = useTranslationContext();
  const poll = useStateStore(useChatContext().client.polls.fromState(message?.poll_id)?.state, selectName);
  return getPreviewText(message ?? {}, t, getTranslatedText(poll?.name_i18n, userLanguage) ?? poll?.name);
}
