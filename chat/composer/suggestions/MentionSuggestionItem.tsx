/*
 * Turns a mention suggestion into its row, choosing the layout by `mentionType`. Users get an
 * avatar and a name with the typed part in bold; broadcasts, roles and user groups share one
 * layout of icon, "@" title and optional subtitle. Both layouts sit in the same outer frame and
 * give their name the same test ID, so a test can read the names in a mixed list.
 */
import { View } from 'react-native';
import type { MentionSuggestion } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import type { IconName } from '../../ui/icons/defaultIcons';
import { bodyText } from '../../ui/textStyles';
import {
  EnhancedMentionContent,
  EnhancedMentionIcon,
  MentionItem,
  TokenizedSuggestionParts,
} from './mentionParts';

/**
 * Narrows the union to the members with the given `mentionType`, so each row can read the fields
 * of its own kind without a cast.
 */
interface RowProps<Type extends MentionSuggestion['mentionType']> {
  entity: Extract<MentionSuggestion, { mentionType: Type }>;
}

const NAME_ID = 'mentions-item-name';

export function MentionSuggestionItem(entity: MentionSuggestion) {
  switch (entity.mentionType) {
    case 'user':
      return <MentionUserItem entity={entity} />;
    case 'channel':
    case 'here':
      return <MentionBroadcastItem entity={entity} />;
    case 'role':
      return <MentionRoleItem entity={entity} />;
    case 'user_group':
      return <MentionUserGroupItem entity={entity} />;
    // A type not listed above draws nothing, so a new kind of mention needs its own case.
    default:
      return null;
  }
}

export function MentionUserItem({ entity }: RowProps<'user'>) {
  const styles = useStyles();
  // Hidden from screen readers, for which the name beside it identifies the user.
  const avatar = (
    <View aria-hidden>
      <UserAvatar showOnlineIndicator={entity.online} size="md" user={entity} />
    </View>
  );
  // The fallback counts only when the name has no tokenized parts. `||` rather than `??` makes an
  // empty name fall through to the id as well.
  return (
    <MentionItem leading={avatar}>
      <TokenizedSuggestionParts
        fallback={entity.name || entity.id}
        matchStyle={styles.match}
        style={styles.name}
        testID={NAME_ID}
        tokenizedDisplayName={entity.tokenizedDisplayName}
      />
    </MentionItem>
  );
}

function GroupRow({ icon, name, subtitle }: { icon: IconName; name: string; subtitle?: string }) {
  const { icons } = useComponentsContext();
  return (
    <MentionItem leading={<EnhancedMentionIcon Icon={icons[icon]} />}>
      <EnhancedMentionContent subtitle={subtitle} testID={NAME_ID} title={`@${name}`} />
    </MentionItem>
  );
}

export function MentionBroadcastItem({ entity: { mentionType } }: RowProps<'channel' | 'here'>) {
  const { t } = useTranslationContext();
  return (
    <GroupRow
      icon="Megaphone"
      name={mentionType}
      subtitle={t(`autoCompleteInput.mention.${mentionType}.description`)}
    />
  );
}

export function MentionRoleItem({ entity: { name } }: RowProps<'role'>) {
  const { t } = useTranslationContext();
  // The key `role` must match the placeholder in the text: for "admin" the default reads "Notify
  // all admin members".
  const subtitle = t('autoCompleteInput.mention.role.description', 'Notify all {{ role }} members', {
    role: name,
  });
  return <GroupRow icon="Shield" name={name} subtitle={subtitle} />;
}

export function MentionUserGroupItem({ entity }: RowProps<'user_group'>) {
  return <GroupRow icon="PeopleIcon" name={entity.name} subtitle={entity.description} />;
}

const useStyles = createStyles(({ messageComposer: { suggestions }, semantics }) => ({
  name: { ...bodyText, color: semantics.textPrimary, ...suggestions.mention.name },
  match: { fontWeight: primitives.typographyFontWeightBold },
}));
