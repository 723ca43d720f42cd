import { useComponentsContext } from '../../root/components/ComponentsContext';
import { getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';

export interface StickyHeaderProps {
  /** Without it nothing is drawn. */
  date?: Date;
  /** Shown in place of the formatted date. */
  dateString?: string;
}

export function StickyHeader({ date, dateString }: StickyHeaderProps) {
  const { DateHeader } = useComponentsContext();
  const { t, tDateTimeParser } = useTranslationContext();
  useRedrawEachDay();
  if (!date) return null;
  const text =
    dateString ||
    getDateString({
      messageCreatedAt: date,
      t,
      tDateTimeParser,
      timestampTranslationKey: 'timestamp.StickyHeader',
    });
  return <DateHeader dateString={text} />;
}
