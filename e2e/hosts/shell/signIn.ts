import { API_PATH, type CircleAnswerOf, type CircleOperationName } from '../../../clients/protocol';

/** What every host is given: all that a client of the message or the call service needs. */
export interface HostProps {
  apiKey: string;
  /** The server's address, on a phone. A page's clients take the page's own. */
  baseURL?: string;
  user: { id: string; name: string };
  tokenProvider: () => Promise<string>;
  /** As the journey named them. */
  params: Record<string, string | undefined>;
}

export async function signIn(session: string, baseURL?: string): Promise<Omit<HostProps, 'params'>> {
  async function ask<Name extends CircleOperationName>(name: Name): Promise<CircleAnswerOf<Name>> {
    const answer = await fetch(`${baseURL ?? ''}${API_PATH}/${name}`, {
      headers: { authorization: `Bearer ${session}` },
    });
    if (!answer.ok) throw new Error(`${name} was refused: ${await answer.text()}`);
    return answer.json();
  }
  const [{ id, name }, { dravelKey }] = await Promise.all([ask('me'), ask('config')]);
  const tokenProvider = async () => (await ask('me')).chatToken ?? '';
  return { apiKey: dravelKey, baseURL, tokenProvider, user: { id, name } };
}
