/*
 * Shows the details of the direct chat with Ben, inside the stage that they need.
 */
import { ChannelDetails } from '../../chat';
import { directCid } from '../../clients/chat/testing';
import { DetailsStage } from '../DetailsStage';

export default function ChannelDetailsContact() {
  return (
    <DetailsStage cid={directCid('ben')}>
      <ChannelDetails />
    </DetailsStage>
  );
}
