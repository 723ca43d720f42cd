/*
 * Lays out chat, user, group and stack avatars in their sizes, one labelled row for each case.
 * Users come from the fake people, from copies of them with another image, and from bare records
 * without one. The rows for groups and stacks take the first few entries of a fixed list, so the
 * order of that list decides who appears together.
 */
import { ChannelAvatar, UserAvatar, UserAvatarGroup, UserAvatarStack } from '../../chat';
import { directCid, FAMILY_CID, people, picture } from '../../clients/chat/testing';
import { useFakeChannel } from '../fakeChat';
import { State, States } from '../States';

const SIZES = ['2xl', 'xl', 'lg', 'md', 'sm', 'xs'] as const;
const GROUP_SIZES = ['2xl', 'xl', 'lg'] as const;
/**
 * The largest group asks for six, which is the whole list; slice(0, 2) gives Anna and Otto.
 */
const EVERYONE = [people.anna, people.otto, people.rose, people.zoe, people.ben, people.max];
/**
 * These records have no image field, so the groups built from them have no picture to load.
 */
const UNPICTURED = ['Max', 'Wanda', 'Anna', 'Otto', 'Ben', 'Rose'].map((name) => ({ id: name, name }));
/**
 * Must pass through encodeURIComponent before it goes into a data URI: the # in url(#sky) would
 * otherwise start the fragment and cut the drawing short.
 */
const DRAWING = `<svg viewBox="0 0 10 10">
  <linearGradient id="sky" x2="0" y2="1"><stop stop-color="skyblue"/><stop offset="1" stop-color="wheat"/></linearGradient>
  <rect width="10" height="10" fill="url(#sky)"/><circle cx="7" cy="3" r="1.3" fill="gold"/>
  <path d="M0 10V8l4-4 6 6z" style="fill: seagreen"/>
</svg>`;

/**
 * The keys become the names of the rows. The first entry has to be people.anna itself and not a
 * copy, because the page compares by identity to decide who gets the online indicator.
 */
const USERS = {
  'A picture, online': people.anna,
  Initials: people.otto,
  'No name': { id: 'nobody' },
  'An SVG picture': { ...people.max, image: `data:image/svg+xml,${encodeURIComponent(DRAWING)}` },
  'A picture that failed': { ...people.zoe, image: 'data:image/png;base64,broken' },
};

/**
 * A component of its own, so that useFakeChannel runs once per avatar instead of inside the map
 * callback, where hooks may not be called. A previewUri also turns on isPreview.
 */
function Chat({ cid, previewUri }: { cid: string; previewUri?: string }) {
  return <ChannelAvatar channel={useFakeChannel(cid)} isPreview={!!previewUri} previewUri={previewUri} />;
}

export default function Avatars() {
  return (
    <States>
      <State name="Chats: online, offline, two groups, a picture of its own" row>
        {[directCid('ben'), directCid('rose'), 'messaging:trip', FAMILY_CID].map((cid) => (
          <Chat cid={cid} key={cid} />
        ))}
        <Chat cid={FAMILY_CID} previewUri={picture(7)} />
      </State>
      {Object.entries(USERS).map(([name, user]) => (
        <State key={name} name={name} row>
          {SIZES.map((size) => (
            <UserAvatar key={size} showOnlineIndicator={user === people.anna} size={size} user={user} />
          ))}
        </State>
      ))}
      {GROUP_SIZES.map((size) => (
        <State key={size} name={`Groups without pictures, ${size}`} row>
          {[2, 3, 4, 6].map((count) => (
            <UserAvatarGroup
              key={count}
              showOnlineIndicator={false}
              size={size}
              users={UNPICTURED.slice(0, count)}
            />
          ))}
        </State>
      ))}
      {GROUP_SIZES.map((size) => (
        <State key={size} name={`Groups of one to six, ${size}`} row>
          {[1, 2, 3, 4, 6].map((count) => (
            <UserAvatarGroup
              key={count}
              showOnlineIndicator={count === 2}
              size={size}
              users={EVERYONE.slice(0, count)}
            />
          ))}
        </State>
      ))}
      <State name="Stacks" row>
        <UserAvatarStack users={EVERYONE.slice(0, 3)} />
        {(['xs', 'sm', 'md'] as const).map((size) => (
          <UserAvatarStack avatarSize={size} key={size} overlap={0.4} users={EVERYONE} />
        ))}
      </State>
    </States>
  );
}
