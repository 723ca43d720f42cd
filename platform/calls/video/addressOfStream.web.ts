/** A browser's streams have no address but their id. */
export const addressOfStream = (stream: MediaStream): string => stream.id;
