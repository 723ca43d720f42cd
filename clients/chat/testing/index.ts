export { makeAttachment, makeLocalAttachment, makeMessage, makePickedFile } from './builders';
export { connectFakeClient, type FakeChatSetup } from './connect';
export type { PollPlan } from './FakePolls';
export { FakeService } from './FakeService';
export { addFamilyChats, fillHistory, minutesAgo } from './family';
export { directCid, FAMILY_CID, ME, people } from './people';
export { makePhotoLibrary } from './photoLibrary';
export { picture } from './picture';
