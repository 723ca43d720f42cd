/** The list that an indicator stands in: "thread" holds the replies to a message, "threads" all threads. */
export type ListType = 'channel' | 'message' | 'thread' | 'threads' | 'default';
