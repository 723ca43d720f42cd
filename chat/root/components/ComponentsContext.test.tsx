/*
 * Exercises how overrides become the table that views read. Most tests mount the context hook
 * under one or two levels of overrides and compare the resulting table with the defaults; one
 * draws a whole message to see what emptied pieces leave behind. Together they pin down merging,
 * the treatment of null and undefined, and the table's fixed identity.
 */
import { type PropsWithChildren, useState } from 'react';
import { Image } from 'react-native';
import { page } from 'vitest/browser';
import { makeMessage } from '../../../clients/chat/testing';
import { DEFAULT_COMPONENTS } from '../../defaultComponents';
import { flushSync, renderHook, renderMessage } from '../../testing';
import { type ComponentOverrides, useComponentsContext, WithComponents } from './ComponentsContext';

const Outer = () => null;
const Inner = () => null;

test('inner overrides beat outer ones, and single icons of every level combine with the defaults', () => {
  const { result } = renderHook(useComponentsContext, {
    components: { EmptyStateIndicator: Outer, ImageComponent: Outer, icons: { Check: Outer, Pin: Outer } },
    wrapper: ({ children }) => (
      <WithComponents overrides={{ ImageComponent: Inner, icons: { Pin: Inner } }}>{children}</WithComponents>
    ),
  });

  // `Pin` is set at both levels and the inner one wins, while `Check` comes through from the outer
  // level because each table starts as a copy of the one above.
  expect(result.current).toEqual({
    ...DEFAULT_COMPONENTS,
    EmptyStateIndicator: Outer,
    ImageComponent: Inner,
    icons: { ...DEFAULT_COMPONENTS.icons, Check: Outer, Pin: Inner },
  });
  // Merging must copy the icons: readers without overrides share the default table, so writing
  // into it would change their icons too.
  expect(DEFAULT_COMPONENTS.icons.Check).not.toBe(Outer);
});

test('an emptied slot can still be drawn, unless its views ask about it first', () => {
  const { result } = renderHook(useComponentsContext, {
    components: {
      AttachButton: undefined,
      icons: { Pin: null },
      Input: undefined,
      Message: null,
      StickyHeader: null,
    },
  });

  const { AttachButton, icons, Input, Message, StickyHeader } = result.current;
  // `AttachButton`, `Message` and the icon get a function that returns only its children.
  // `StickyHeader` keeps its null because views test it before drawing, and `Input` stays
  // undefined because it has no default to replace.
  expect([AttachButton, icons.Pin, Input, Message, StickyHeader]).toEqual([
    expect.any(Function),
    expect.any(Function),
    undefined,
    expect.any(Function),
    null,
  ]);
});

test('an emptied piece leaves what it would hold, and pictures to the platform', async () => {
  const message = makeMessage({ text: 'Hello' });
  const components = { KeyboardCompatibleView: null, MessageFooter: null };
  await renderMessage({ message }, { components });
  // The emptied `KeyboardCompatibleView` still passes its children through, so the text remains
  // and nothing else is written beside it.
  await expect.element(page.getByTestId('message-wrapper')).toHaveTextContent(/^Hello$/);

  const { result } = renderHook(useComponentsContext, { components: { ImageComponent: null } });
  expect(result.current.ImageComponent).toBe(Image);
});

test('overrides given after the first draw change nothing and redraw no reader', () => {
  let setOverrides = (_: ComponentOverrides) => {};
  function Changing({ children }: PropsWithChildren) {
    const [overrides, set] = useState<ComponentOverrides>({ icons: { Pin: Outer } });
    // Hands the state setter out of the component, so that the test can change the overrides from
    // outside.
    setOverrides = set;
    return <WithComponents overrides={overrides}>{children}</WithComponents>;
  }
  const { result } = renderHook(useComponentsContext, { wrapper: Changing });

  flushSync(() => setOverrides({ icons: { Pin: Inner } }));

  expect(result.current.icons.Pin).toBe(Outer);
  // The table keeps its identity and `children` is the same element, so React has no reason to
  // draw the reader again.
  expect(result.draws).toBe(1);
});
