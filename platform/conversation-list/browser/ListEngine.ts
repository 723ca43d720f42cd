import { startTransition } from 'react';
import { flushSync } from 'react-dom';
import type { ConversationListHandle, ConversationListProps } from '../types';
import { Glide } from './Glide';
import { keepPresses } from './keepPresses';
import { type Metrics, Reporter } from './Reporter';
import { indicesOf, RowLayout } from './RowLayout';
import { type ListElements, Scroller } from './Scroller';
import { anchorsOf, rowsOnScreen, rowsToPrepare, rowsWorthKeeping, type Sight, shiftOf } from './sight';
import { watchDragging } from './watchDragging';

/** React gives up on a view that keeps redrawing itself; a screen that needs more passes waits for a frame. */
const MAX_PASSES_PER_FRAME = 12;

/** Unlike the bounding box, this is not scaled by the transform of a view above. */
const heightOf = (element: Element) => Number.parseFloat(getComputedStyle(element).height) || 0;

const isInUse = (row: HTMLElement) =>
  row.contains(document.activeElement) ||
  row.querySelector('[data-keeps-row]') !== null ||
  [...row.querySelectorAll<HTMLMediaElement>('audio, video')].some((media) => !media.paused);

/**
 * Decides which rows are drawn and where the list stands. Every change, of the data or of a size, ends in
 * `settle` before the browser paints.
 */
export class ListEngine<Item> implements ConversationListHandle {
  rows = new RowLayout();

  private scroller!: Scroller;
  private header!: HTMLElement;
  private readonly reporter = new Reporter<Item>();
  private readonly resizes = new ResizeObserver((entries) =>
    this.settle(
      this.rows,
      entries.map(({ target }) => target),
    ),
  );
  private readonly elements = new Map<string, HTMLElement>();
  private measuredKeys = new Set<string>();
  private awaitedKeys?: string[];
  private headerHeight = 0;
  private height = 0;
  private glide?: Glide;
  /** The reader has taken over from a glide to the newest end, and not scrolled up since. */
  private isDueAtEnd = false;
  private isGoingUp = true;
  private frame?: number;
  private passes = 0;
  private hasBeenSeen = false;

  constructor(
    private props: ConversationListProps<Item>,
    private readonly draw: (keys: string[]) => void,
  ) {}

  /** Comes before all other calls, and returns its undo. */
  attach(parts: ListElements): () => void {
    const { content, header, scroller: element } = parts;
    this.scroller = new Scroller(parts);
    this.header = header;
    for (const part of [element, content, header]) this.resizes.observe(part, { box: 'border-box' });
    element.addEventListener('scroll', this.onScroll, { passive: true });
    const stopWatchingDrags = watchDragging(element, (phase) => {
      if (phase === 'onScrollBeginDrag') this.yieldGlide();
      if (phase === 'onScrollEndDrag') this.resumeGlide();
      this.reporter.tellDrag(this.props, phase, this.metrics);
    });
    const stopKeepingPresses = keepPresses(element, () => this.scroller.isWhereItWasPut);
    // After the watcher, for which these keys begin a drag.
    element.addEventListener('keydown', this.onKeyDown);
    return () => {
      stopWatchingDrags();
      stopKeepingPresses();
      element.removeEventListener('keydown', this.onKeyDown);
      this.resizes.disconnect();
      element.removeEventListener('scroll', this.onScroll);
      if (this.frame !== undefined) cancelAnimationFrame(this.frame);
      this.frame = undefined;
    };
  }

  /** Returns its undo. */
  readonly addRow = (key: string, element: HTMLElement) => {
    this.elements.set(key, element);
    this.resizes.observe(element);
    return () => {
      this.elements.delete(key);
      this.resizes.unobserve(element);
    };
  };

  /** To be called after each draw. */
  commit(props: ConversationListProps<Item>, rows: RowLayout, drawnKeys: string[]): void {
    if (drawnKeys === this.awaitedKeys) this.awaitedKeys = undefined;
    this.props = props;
    this.settle(rows);
    this.coverScreen();
  }

  scrollToOffset({ animated, offset }: Parameters<ConversationListHandle['scrollToOffset']>[0]): void {
    this.glideTo(() => offset, animated);
  }

  scrollToEnd({ animated }: Parameters<ConversationListHandle['scrollToEnd']>[0] = {}): void {
    this.glideTo(() => Number.POSITIVE_INFINITY, animated);
  }

  scrollToIndex(target: Parameters<ConversationListHandle['scrollToIndex']>[0]): void {
    const { animated, viewOffset = 0, viewPosition = 0 } = target;
    const key = this.rows.keys[target.index];
    if (key === undefined) throw new RangeError(`The list has no row ${target.index}.`);
    this.glideTo(() => {
      const index = this.rows.indexOf(key);
      if (index === undefined) return this.scroller.offset;
      const room = this.height - this.rows.heightOf(index);
      // A row higher than the screen is shown from its beginning.
      const below = room < 0 ? room : viewPosition * room;
      return this.headerHeight + this.rows.startOf(index) - below - viewOffset;
    }, animated);
  }

  setNativeProps({ scrollEnabled }: { scrollEnabled: boolean }): void {
    this.scroller.setEnabled(scrollEnabled);
  }

  private glideTo(goal: () => number, animated?: boolean | null, from = this.scroller.offset): void {
    const reachable = () => Math.max(0, Math.min(goal(), this.scroller.maxOffset));
    // A list that opens at some row is simply there.
    this.glide = new Glide(reachable, {
      animated: animated !== false && this.hasBeenSeen,
      from,
      screen: this.height,
    });
    this.isDueAtEnd = false;
    this.isGoingUp = reachable() > from;
    this.scroller.slideTo(this.glide.offset);
    this.coverScreen();
    this.requestFrame();
  }

  private endGlide(): void {
    this.glide = undefined;
    this.scroller.displace(0);
  }

  private yieldGlide(): void {
    this.isDueAtEnd = this.glide?.goal() === 0;
    this.endGlide();
  }

  /** Whoever only touched the list on its way to the newest end would be left short of it, and miss what comes next. */
  private resumeGlide(): void {
    this.onScroll();
    if (this.isDueAtEnd) this.scrollToOffset({ offset: 0 });
  }

  private readonly onScroll = () => {
    if (this.scroller.hasRisen) this.isDueAtEnd = false;
    const moved = this.scroller.note();
    if (moved) this.isGoingUp = moved > 0;
    this.requestFrame();
  };

  /** The browser's own way to an end is cut short by the first row that gets its height. */
  private readonly onKeyDown = (event: KeyboardEvent) => {
    if (event.altKey || event.shiftKey || (event.key !== 'Home' && event.key !== 'End')) return;
    event.preventDefault();
    if (event.key === 'Home') this.scrollToEnd();
    else this.scrollToOffset({ offset: 0 });
  };

  private requestFrame(): void {
    this.frame ??= requestAnimationFrame(this.onFrame);
  }

  private readonly onFrame = (now: number) => {
    const { glide } = this;
    this.frame = undefined;
    this.passes = 0;
    if (!this.height) return;
    this.hasBeenSeen = true;
    if (glide) {
      glide.advance(now);
      this.scroller.slideTo(glide.offset);
    }
    this.scroller.fitTrack();
    const missing = this.missingOnScreen();
    // Reported first, so that what the owner redraws in answer shares this frame's one draw.
    flushSync(() => {
      this.report();
      // The reader has outrun the rows: those ahead can't wait for a pause either.
      if (missing.length > 0) this.drawAlso([...missing, ...this.rowsAhead()]);
    });
    this.prepareRows();
    if (this.glide?.hasArrived) this.endGlide();
    if (this.glide) this.requestFrame();
  };

  /** Takes in new rows and sizes, and keeps what the reader sees in its place. */
  private settle(rows: RowLayout, resized: Element[] = []): void {
    const { headerHeight, height, rows: earlier, scroller } = this;
    const keeping = this.props.maintainVisibleContentPosition;
    const offset = scroller.offsetBeforeChange;
    const wasDrawn = (key: string) => this.measuredKeys.has(key);
    const anchors = anchorsOf(this.sightAt(offset), keeping?.minIndexForVisible ?? 0, wasDrawn);
    const follows = (this.glide?.goal() ?? offset) <= (keeping?.autoscrollToTopThreshold ?? -1);
    // Until the first screen is full, the reader has no position but the newest end.
    const isOpening = offset === 0 && !anchors.every(({ key }) => wasDrawn(key));

    // What follows takes note of the offset before the browser tells of it.
    if (scroller.hasRisen) this.isDueAtEnd = false;
    this.rows = rows;
    if (!this.measure(rows === earlier ? resized : [...this.elements.values()])) return;
    this.requestFrame();

    const shift = shiftOf(anchors, rows);
    const hasNewRows = (rows.indexOf(earlier.keyAt(0)) ?? 0) > 0;
    const isReplaced = shift === undefined && rows.indexOf(earlier.keyAt(0)) === undefined;
    const moved = (shift ?? 0) + this.headerHeight - headerHeight;
    // A sent message takes the room that the emptied composer gives back.
    const risen = moved - (this.height - height);
    if (isReplaced) {
      this.endGlide();
      scroller.moveTo(0);
    } else if (follows && (hasNewRows || this.headerHeight !== headerHeight)) {
      this.glideTo(() => 0, true, (this.glide?.offset ?? offset) + risen);
    } else if (this.glide) {
      // A new row slides in by its real height, not by its guess.
      if (follows) this.glide.lengthen(risen);
      scroller.slideTo(this.glide.offset);
    } else if (keeping && !follows && !isOpening) scroller.correct(offset, moved);
  }

  /** Measures the given rows and those just drawn. False while the list is hidden and has no sizes. */
  private measure(changed: Element[]): boolean {
    this.height = this.scroller.element.clientHeight;
    if (!this.height) return false;
    this.headerHeight = heightOf(this.header);
    for (const [key, element] of this.elements) {
      if (!this.measuredKeys.has(key) || changed.includes(element)) this.rows.measure(key, heightOf(element));
    }
    this.measuredKeys = new Set(this.elements.keys());
    return true;
  }

  private coverScreen(): void {
    const missing = this.height ? this.missingOnScreen() : [];
    const highest = missing.at(-1);
    if (highest === undefined || this.passes >= MAX_PASSES_PER_FRAME) return;
    // Each further pass shows that rows are lower than guessed, so it draws more of them.
    const spare = indicesOf({
      first: highest + 1,
      last: Math.min(highest + this.passes++, this.rows.count - 1),
    });
    this.drawAlso([...missing, ...spare.filter((index) => !this.isDrawn(index))]);
  }

  /** Rows off screen are drawn in slices between the frames, and only their arrival costs a longer frame. */
  private prepareRows(): void {
    const next = this.awaitedKeys ? [] : this.rowsAhead();
    if (next.length > 0) startTransition(() => this.drawAlso(next));
  }

  private rowsAhead(): number[] {
    return rowsToPrepare(this.sight, this.isGoingUp, this.isDrawn);
  }

  /** A glide's goal is told of as the place of the list, so the heights there have to be known, not guessed. */
  private missingOnScreen(): number[] {
    const atGoal = this.glide ? rowsOnScreen(this.sightAt(this.metrics.offset)) : [];
    const indices = new Set([...atGoal, ...rowsOnScreen(this.sight)]);
    return [...indices].filter((index) => !this.isDrawn(index)).sort((one, other) => one - other);
  }

  /** Rows that are far away go in the same draw. */
  private drawAlso(indices: number[]): void {
    const { first, last } = rowsWorthKeeping(this.sight, this.isGoingUp);
    const kept = [...this.elements].filter(([key, element]) => {
      const index = this.rows.indexOf(key) ?? -1;
      return (index >= first && index <= last) || isInUse(element);
    });
    const added = indices.map((index) => this.rows.keyAt(index));
    this.awaitedKeys = [...new Set([...kept.map(([key]) => key), ...added])];
    this.draw(this.awaitedKeys);
  }

  private readonly isDrawn = (index: number) => this.elements.has(this.rows.keyAt(index));

  private report(): void {
    const { metrics } = this;
    this.reporter.tellMetrics(this.props, metrics);
    this.reporter.tellViewable(this.props, this.sightAt(metrics.offset));
  }

  /** A gliding list counts as being at its goal: a reader who follows new messages never seems to have left. */
  private get metrics(): Metrics {
    const { contentHeight, element, offset } = this.scroller;
    return {
      contentHeight,
      height: this.height,
      offset: this.glide?.goal() ?? offset,
      width: element.clientWidth,
    };
  }

  private get sight(): Sight {
    return this.sightAt(this.scroller.offset);
  }

  private sightAt(offset: number): Sight {
    return { bottom: offset - this.headerHeight, height: this.height, rows: this.rows };
  }
}
