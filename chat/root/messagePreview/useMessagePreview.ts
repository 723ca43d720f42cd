import type { IconComponent } from '../../ui/icons/IconProps';
import { useComponentsContext } from '../components/ComponentsContext';
import { useTranslationContext } from '../i18n/TranslationContext';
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

/** The message in one line; nothing for a single file without a title. */
export function useMessagePreviewText({ message }: Options): string | undefined {
  const { t } = useTranslationContext();
  return getPreviewText(message ?? {}, t);
}
