/*
 * Shows the small badges of the chat in their sizes: counts, notifications, online marks, failure
 * and retry signs, and those that lie over pictures. Rows that combine two properties are built
 * with flatMap, which puts every combination into one flat list.
 */
import {
  BadgeCount,
  BadgeNotification,
  ErrorBadge,
  GiphyBadge,
  ImgurBadge,
  OnlineIndicator,
  VideoPlayIndicator,
} from '../../chat';
import { RetryBadge } from '../../chat/testing/workbench';
import { State, States } from '../States';

const SIZES = ['xl', 'lg', 'md', 'sm'] as const;

/**
 * Each key joins both varying values, such as "xl5" and "xl+12" or "xltrue" and "xlfalse", since
 * the size alone would occur twice in a row. Two counts in four sizes give eight badges.
 */
export default function Badges() {
  return (
    <States>
      <State name="Counts" row>
        {[5, '+12'].flatMap((count) =>
          SIZES.map((size) => <BadgeCount count={count} key={size + count} size={size} />),
        )}
      </State>
      {(['sm', 'xs'] as const).map((size) => (
        <State key={size} name={`Notifications, ${size}`} row>
          {(['primary', 'neutral', 'error'] as const).flatMap((type) =>
            [3, 255].map((count) => (
              <BadgeNotification count={count} key={type + count} size={size} type={type} />
            )),
          )}
        </State>
      ))}
      <State name="Online and offline" row>
        {[true, false].flatMap((online) =>
          SIZES.map((size) => <OnlineIndicator key={size + online} online={online} size={size} />),
        )}
      </State>
      <State name="Failed and retry" row>
        <ErrorBadge />
        <ErrorBadge size="sm" />
        <ErrorBadge size="xs" />
        <RetryBadge size="lg" />
        <RetryBadge />
      </State>
      <State name="Over pictures" row>
        <VideoPlayIndicator size="lg" />
        <VideoPlayIndicator />
        <VideoPlayIndicator size="sm" />
        <GiphyBadge />
        <ImgurBadge />
      </State>
    </States>
  );
}
