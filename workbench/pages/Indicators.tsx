/*
 * Gathers the signs for waiting, for failure and for having nothing to show: spinners, dots,
 * shimmers, and the indicators that lists use. The list indicators are drawn once for each list
 * type, so that their variants can be compared.
 */
import { StyleSheet } from 'react-native';
import {
  EmptyList,
  EmptySearchResult,
  EmptyStateIndicator,
  LoadingDots,
  LoadingErrorIndicator,
  LoadingIndicator,
  Pin,
  Spinner,
  useTheme,
} from '../../chat';
import { NativeShimmerView } from '../../chat/testing/workbench';
import { State, States } from '../States';

export default function Indicators() {
  const { semantics } = useTheme().theme;
  // Shared by both shimmers, so that `enabled` is the one thing in which they differ.
  const shimmer = {
    baseColor: semantics.backgroundCoreSurfaceDefault,
    gradientColor: semantics.skeletonLoadingHighlight,
    style: styles.bar,
  };
  // The two loops need separate lists of types: loading and empty take 'threads', while the error
  // indicator takes 'thread'. `as const` keeps the names as literal types, where a plain array
  // would widen them to `string`.
  return (
    <States>
      <State name="Spinner and dots" row>
        <Spinner height={20} width={20} />
        <Spinner height={40} width={40} />
        <LoadingDots />
        <LoadingDots diameter={10} numberOfDots={5} spacing={8} />
      </State>
      <State name="Shimmer, moving and still">
        <NativeShimmerView {...shimmer} />
        <NativeShimmerView {...shimmer} enabled={false} />
      </State>
      {(['channel', 'message', 'threads', 'default'] as const).map((listType) => (
        <State height={80} key={listType} name={`Loading and empty: ${listType}`} row>
          <LoadingIndicator listType={listType} />
          <EmptyStateIndicator listType={listType} />
        </State>
      ))}
      {(['channel', 'message', 'thread', 'default'] as const).map((listType) => (
        <State height={64} key={listType} name={`Failed: ${listType}`}>
          <LoadingErrorIndicator listType={listType} />
        </State>
      ))}
      <State height={170} name="An empty list">
        <EmptyList icon={Pin} subtitle="Hold a message to pin it" title="No pinned messages" />
      </State>
      <State height={110} name="A search that found nothing">
        <EmptySearchResult label="Nobody of that name" />
      </State>
    </States>
  );
}

const styles = StyleSheet.create({ bar: { borderRadius: 8, height: 16 } });
