const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "01:01", "1:00:00", and with days before it "1 1:01:01". */
export function formatRunningTime(seconds: number) {
  const days = Math.floor(seconds / 86_400);
  const hours = Math.floor(seconds / 3600) % 24;
  const minutes = Math.floor(seconds / 60) % 60;
  return `${days ? `${days} ` : ''}${hours ? `${hours}:` : ''}${twoDigits(minutes)}:${twoDigits(seconds % 60)}`;
}

/** Minutes and seconds, however many the minutes are. */
export function formatCountdown(milliseconds: number) {
  const seconds = Math.floor(Math.max(0, milliseconds) / 1000);
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}
