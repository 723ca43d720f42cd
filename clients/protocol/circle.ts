/** The circle's own HTTP interface, below this path. */
export const API_PATH = '/api';

export interface PersonRecord {
  id: string;
  name: string;
  /** "member", "waiting", or any other text for someone who was refused. */
  status: string;
  admin: boolean;
}

export interface MeRecord extends PersonRecord {
  /** Proves a member to the message service, and runs out. */
  chatToken?: string;
}

/** The body of every refusal: a sentence that is shown to the user unchanged. */
export interface Refusal {
  error: string;
}

/** What a proxy says while the server restarts. It counts as no answer: the request may have been carried out. */
export const isGatewayStatus = (status: number): boolean => status >= 502 && status <= 504;
