import type { Api } from '../transport/Api';

export class Moderation {
  constructor(private readonly api: Api) {}

  mute({ target_ids }: { target_ids: string[] }): Promise<unknown> {
    return this.setMuted(target_ids, true);
  }

  unmute({ target_ids }: { target_ids: string[] }): Promise<unknown> {
    return this.setMuted(target_ids, false);
  }

  ban({ target_user_id }: { target_user_id: string }): Promise<unknown> {
    return this.api.write('setBanned', { user_id: target_user_id, banned: true });
  }

  flagMessage({ message_id }: { message_id: string }): Promise<unknown> {
    return this.api.write('flagMessage', { message_id });
  }

  private setMuted(ids: string[], muted: boolean): Promise<unknown> {
    return Promise.all(ids.map((user_id) => this.api.write('setUserMuted', { user_id, muted })));
  }
}
