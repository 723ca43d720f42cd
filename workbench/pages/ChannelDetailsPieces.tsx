/*
 * Shows parts of the channel details by themselves: member rows with roles, the empty lists of
 * files and pinned messages, and the loading skeletons. All of them sit in one stage for the
 * direct chat with Ben, which the two lists draw on.
 */
import {
  ChannelMemberItem,
  FileAttachmentList,
  MediaListLoadingSkeleton,
  MemberListLoadingSkeleton,
  PinnedMessageList,
} from '../../chat';
import { directCid, people } from '../../clients/chat/testing';
import { DetailsStage } from '../DetailsStage';
import { State, States } from '../States';

/**
 * The users are spread into new objects, so that the online flag and the admin role don't leak
 * into the shared people. Zoe has two roles at once: one on the membership and one on the user.
 */
export default function ChannelDetailsPieces() {
  return (
    <DetailsStage cid={directCid('ben')}>
      <States>
        <State edgeToEdge name="Members and roles">
          <ChannelMemberItem member={{ user: { ...people.anna, online: true } }} size="lg" />
          <ChannelMemberItem
            member={{ channel_role: 'channel_moderator', user: { ...people.zoe, role: 'admin' } }}
          />
        </State>
        <State edgeToEdge height={220} name="No files">
          <FileAttachmentList />
        </State>
        <State edgeToEdge height={220} name="Nothing pinned">
          <PinnedMessageList />
        </State>
        <State edgeToEdge name="A list that loads">
          <MemberListLoadingSkeleton />
        </State>
        <State edgeToEdge name="The grid that loads">
          <MediaListLoadingSkeleton />
        </State>
      </States>
    </DetailsStage>
  );
}
