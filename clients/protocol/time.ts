/**
 * Nanoseconds since 1970. Today's values lie above 2^53 and step by 256, so records are never told apart by
 * time alone, and a time is never read with integer-only code.
 */
export type TimestampNS = number;

const NS_PER_MS = 1_000_000;

export const msToNs = (ms: number): TimestampNS => ms * NS_PER_MS;
export const nsToMs = (ns: number): number => ns / NS_PER_MS;
export const nowNs = (): TimestampNS => msToNs(Date.now());
export const asTimestampNS = (stored: number): TimestampNS => stored;
// Rounded, because a whole millisecond may come back from the division a hair too small.
export const nsToDate = (ns: TimestampNS): Date => new Date(Math.round(nsToMs(ns)));
