import { MAX_UPLOAD_BYTES, type ServiceSettings } from '../protocol';
import { notConnectedError, type TokenOrProvider, TokenSource } from '../shared';
import { ClientConfig, type ClientOptions } from './ClientConfig';
import { AIActivity } from './channels/AIActivity';
import { ChannelManager } from './channels/ChannelManager';
import type { ChatChannel } from './channels/ChatChannel';
import { ComposerCache } from './composer/ComposerCache';
import type { MessageComposer } from './composer/MessageComposer';
import { ChatConnection, type DataFrame } from './connection/ChatConnection';
import { Lookout } from './connection/Lookout';
import { NetworkConnection } from './connection/NetworkConnection';
import { type ChatEvent, type ChatEventType, Emitter, type Subscription } from './events';
import { HttpInstance } from './http/HttpInstance';
import { DeliveryReporter } from './messages/DeliveryReporter';
import { Hydrator } from './messages/Hydrator';
import { NotificationManager } from './notifications/NotificationManager';
import type { AbstractOfflineDB } from './offline/AbstractOfflineDB';
import { LastingOutbox } from './offline/LastingOutbox';
import { Outbox } from './offline/Outbox';
import { NOTHING_KEPT } from './offline/TaskStore';
import { UnsentFiles } from './offline/UnsentFiles';
import { PollManager } from './polls/PollManager';
import type { ChatUser, Command, Message, Reaction } from './records';
import { ReminderManager } from './reminders/ReminderManager';
import { StateStore } from './store/StateStore';
import { Batch } from './sync/Batch';
import { Sync } from './sync/Sync';
import { DEFAULT_TIMING, Timers } from './Timers';
import { ChatThreadManager } from './threads/ChatThreadManager';
import { Api } from './transport/Api';
import { FileAddresses } from './transport/FileAddresses';
import { HttpTransport } from './transport/HttpTransport';
import type { UploadSource } from './transport/Transport';
import { followLine } from './uploads/followLine';
import { UploadManager } from './uploads/UploadManager';
import { Moderation } from './users/Moderation';
import { Relations } from './users/Relations';
import { UserDirectory } from './users/UserDirectory';

export interface NewChannelData {
  members?: { user_id: string }[];
  name?: string;
  custom?: { name?: string };
}

/** Answers come by name and hold members of the circle only, none of whom is an administrator of the service. */
export interface UserQuery {
  filter_conditions?: { id?: { $ne: string }; role?: { $ne: 'admin' } };
  sort?: readonly { field: 'name'; direction: 1 }[];
  limit?: number;
  offset?: number;
}

export interface ReactionQuery {
  filter?: { type?: string };
  limit?: number;
  next?: string;
  /** The newest first by default. */
  sort?: readonly { field: 'created_at'; direction: -1 | 1 }[];
}

const pageOrigin = () => globalThis.location?.origin ?? '';

/** The message service's client: one connected user, and everything that this phone knows of their chats. */
export class DravelChat {
  /** Absent while nobody is connected. Every change comes with a notification of `wsConnection.state`. */
  userId?: string;
  /** Absent unless offline support is on. */
  offlineDb?: AbstractOfflineDB;
  sdkIdentifier = { name: 'core', version: '' };
  deviceIdentifier = { os: '' };
  readonly connectionRecovery = { config: { enabled: true } };
  readonly config: ClientConfig;
  readonly http: HttpInstance;
  readonly wsConnection: ChatConnection;
  readonly networkConnection: NetworkConnection;
  readonly moderation: Moderation;
  readonly polls: PollManager;
  readonly reminders: ReminderManager;
  readonly notifications = new NotificationManager();
  readonly uploadManager = new UploadManager((file, options) =>
    this.api.upload(file, followLine(this, file, options)),
  );
  readonly messageComposerCache = new ComposerCache();
  readonly channelManager = new ChannelManager(this);
  readonly threads = new ChatThreadManager(this);
  readonly unsentFiles = new UnsentFiles(this);
  readonly messageDeliveryReporter = new DeliveryReporter(this);
  readonly messageStore = { get: (id: string): Message | undefined => this.findMessage(id) };
  readonly settings = new StateStore<ServiceSettings>({
    commands: [],
    mark_types: [],
    max_message_length: 0,
    max_attachments: 0,
    max_upload_bytes: MAX_UPLOAD_BYTES,
  });

  // The rest of the library works with these; views do not.
  readonly api: Api;
  readonly timers: Timers;
  readonly addresses: FileAddresses;
  readonly users: UserDirectory;
  readonly relations = new Relations(this);
  readonly hydrator = new Hydrator(this);
  readonly aiActivity = new AIActivity(this.channelManager);
  readonly batch = new Batch();
  readonly sync = new Sync(this);
  readonly lookout = new Lookout(this);
  readonly lastingOutbox?: LastingOutbox;

  private readonly events = new Emitter();
  private passingOutbox = new Outbox(this, NOTHING_KEPT);
  private sessionUserId?: string;

  /** Makes no request. */
  constructor(apiKey: string, options: ClientOptions = {}) {
    const { baseURL = pageOrigin(), outgoingStorage, timing, WebSocket } = options.client ?? {};
    this.config = new ClientConfig(options);
    this.http = new HttpInstance(baseURL);
    this.addresses = new FileAddresses(this.http.baseURL);
    this.users = new UserDirectory(this.addresses);
    this.timers = new Timers({ ...DEFAULT_TIMING, ...timing });
    const readFile = outgoingStorage?.read?.bind(outgoingStorage);
    const transport =
      options.client?.transport ??
      new HttpTransport(this.http, WebSocket, () => this.identification, readFile);
    this.api = new Api(this, transport);
    this.moderation = new Moderation(this.api);
    this.polls = new PollManager(this);
    this.reminders = new ReminderManager(this);
    this.wsConnection = new ChatConnection({
      openSocket: (handlers) => transport.openSocket(handlers),
      timers: this.timers,
      hello: (token) => ({ type: 'hello', key: apiKey, token, since: this.sync.cursor }),
      onFrame: (frame) => this.receive(frame),
      onHealthy: (isReconnection) => void this.recover(isReconnection),
    });
    this.networkConnection = new NetworkConnection(this.config);
    this.networkConnection.state.subscribe(({ isOnline }) =>
      this.wsConnection.onNetworkChange(Boolean(isOnline)),
    );
    this.config.state.subscribe(() => this.assumeUser());
    if (outgoingStorage) this.lastingOutbox = new LastingOutbox(this, outgoingStorage);
  }

  get user(): ChatUser | undefined {
    return this.userId ? this.users.get(this.userId) : undefined;
  }

  /** Where actions wait for the connection for as long as it takes: across a restart, too, where something keeps them. */
  get outbox(): Outbox {
    return this.offlineDb?.outbox ?? this.lastingOutbox?.outbox ?? this.passingOutbox;
  }

  private get identification(): string {
    const { name, version } = this.sdkIdentifier;
    // A header takes plain letters only.
    return `${name}/${version} (${this.deviceIdentifier.os})`.replace(/[^ -~]/g, '?');
  }

  get blockedUsers() {
    return this.relations.blockedUsers;
  }

  get mutedUsersStore() {
    return this.relations.mutedUsers;
  }

  /** The same array until the mutes really change. */
  get mutedChannels() {
    return this.relations.mutedChannels;
  }

  /** Keeps trying while there is no network, and fails only on a refusal. The token says who the user is. */
  async connectUser(user: { id: string; name?: string }, tokenOrProvider: TokenOrProvider): Promise<void> {
    if (this.api.session) {
      if (user.id !== this.sessionUserId) throw new Error('Someone else is connected. Sign out first.');
      await this.api.session.ready;
      return;
    }
    this.forgetUser();
    this.sessionUserId = user.id;
    this.timers.start();
    this.networkConnection.setWanted(true);
    const tokens = new TokenSource(tokenOrProvider, this.timers);
    const ready = this.wsConnection.open(tokens);
    this.api.session = { tokens, ready };
    this.assumeUser();
    const takeUp = this.lastingOutbox?.begin(user.id);
    await ready.catch(async (error) => {
      if (this.api.session?.ready === ready) await this.disconnectUser();
      throw error;
    });
    await takeUp?.();
    void this.unsentFiles.claim();
  }

  /** The stores stay as they are for the views that are going away, until the next user connects. */
  async disconnectUser(): Promise<void> {
    // Told of the end, the composers save what was typed last, which takes the name of who typed it. Without a line
    // they can do so in an offline store.
    if (this.wsConnection.isHealthy) this.wsConnection.close();
    else this.wsConnection.state.partialNext({});
    this.api.session = undefined;
    this.userId = undefined;
    this.lastingOutbox?.end();
    void this.passingOutbox.stop();
    this.passingOutbox = new Outbox(this, NOTHING_KEPT);
    this.wsConnection.end();
    this.networkConnection.setWanted(false);
    this.timers.stop();
    this.uploadManager.cancelAll();
    this.notifications.clear();
  }

  /** Harmless on an open connection. The client itself catches up with what it missed. */
  async openConnection(): Promise<void> {
    if (!this.api.session) throw notConnectedError();
    await this.wsConnection.open(this.api.session.tokens);
  }

  /** The user and all loaded state stay. A first connection goes on: without a `userId` nobody would reopen it. */
  async closeConnection(): Promise<void> {
    if (this.userId) this.wsConnection.close();
  }

  setOfflineDBApi(db: AbstractOfflineDB): void {
    this.offlineDb = db;
  }

  /** Handlers run once the event is applied; "all" gets every event. */
  on<Type extends ChatEventType>(type: Type, handler: (event: ChatEvent<Type>) => void): Subscription {
    return this.events.on(type, handler);
  }

  emit(event: ChatEvent): void {
    if ('cid' in event) this.channelManager.get(event.cid)?.events.emit(event);
    this.events.emit(event);
  }

  /** Makes no request. Without an id it is the one distinct channel of exactly these members. */
  channel(_type: 'messaging', id?: string, { members, name, custom }: NewChannelData = {}): ChatChannel {
    const member_ids = members?.map(({ user_id }) => user_id);
    return this.channelManager.obtain(id, member_ids && { id, member_ids, name: custom?.name ?? name });
  }

  async getAppSettings(): Promise<Record<string, unknown>> {
    return (await this.api.request('getAppSettings', {})).settings;
  }

  async queryUsers({ payload }: { payload: UserQuery }): Promise<{ users: ChatUser[] }> {
    const { filter_conditions, limit = 100, offset } = payload;
    const { users } = await this.api.request('queryUsers', {
      except_id: filter_conditions?.id?.$ne,
      limit,
      offset,
    });
    this.sync.applyUsers(users);
    return { users: users.map(({ id }) => this.users.get(id)) };
  }

  async updateUsersPartial({ users }: { users: { id: string; set: { image: string } }[] }) {
    for (const { id, set } of users) {
      await this.api.write('updateUser', { id, set: { ...set, image: this.addresses.toStored(set.image) } });
    }
    return { users: Object.fromEntries(users.map(({ id }) => [id, this.users.get(id)])) };
  }

  uploadImage({ file }: { file: UploadSource }): Promise<{ file: string }> {
    return this.api.upload(file);
  }

  createDevice(device: { id: string; push_provider: string; push_provider_name: string }): Promise<unknown> {
    return this.api.write('createDevice', device);
  }

  blockUser(userId: string): Promise<unknown> {
    return this.api.write('setBlocked', { user_id: userId, blocked: true });
  }

  unblockUser(userId: string): Promise<unknown> {
    return this.api.write('setBlocked', { user_id: userId, blocked: false });
  }

  /** The blocks are part of what the client follows, so this needs no request. */
  async getBlockedUsers(): Promise<{ blocks: { blocked_user_id: string; blocked_user?: ChatUser }[] }> {
    if (!this.userId) throw notConnectedError();
    const { userIds } = this.blockedUsers.getLatestValue();
    return { blocks: userIds.map((id) => ({ blocked_user_id: id, blocked_user: this.users.get(id) })) };
  }

  unbanUser(userId: string): Promise<unknown> {
    return this.api.write('setBanned', { user_id: userId, banned: false });
  }

  pinMessage({ id }: Pick<Message, 'id'>): Promise<unknown> {
    return this.api.write('setPinned', { message_id: id, pinned: true });
  }

  unpinMessage({ id }: Pick<Message, 'id'>): Promise<unknown> {
    return this.api.write('setPinned', { message_id: id, pinned: false });
  }

  /** Newest first; `next` goes back unchanged, and the last page has none. */
  async queryReactionsAndHydrate(
    { id }: Pick<Message, 'id'>,
    { filter, limit = 25, next, sort }: ReactionQuery = {},
  ): Promise<{ reactions: Reaction[]; next?: string }> {
    if (this.offlineDb && !next) await this.offlineDb.announceReactions(id, { filter, limit, sort });
    const page = await this.api.request('queryReactions', {
      message_id: id,
      type: filter?.type,
      oldest_first: sort?.[0]?.direction === 1 || undefined,
      limit,
      next,
    });
    return { reactions: page.reactions.map((record) => this.hydrator.reaction(record)), next: page.next };
  }

  /** True when the command is refused now; the user has then been told why. */
  notifyCommandDisabled(composer: MessageComposer, command: Command): boolean {
    return composer.refuseCommand(command);
  }

  private findMessage(id: string): Message | undefined {
    const holder = this.channelManager.loaded().find(({ messages }) => messages.get(id));
    return holder?.messages.get(id)?.message;
  }

  /** With offline support there is a user before the first connection, so that their stored chats can show. */
  private assumeUser(): void {
    if (this.userId || !this.api.session || !this.config.getConfig('client')?.persistUserOnConnectionFailure)
      return;
    this.userId = this.sessionUserId;
    this.wsConnection.state.partialNext({});
  }

  private receive(frame: DataFrame): void {
    switch (frame.type) {
      case 'welcome':
        // What is held and what waits is the assumed user's, and must not go on in the name of the token's.
        if (this.userId && this.userId !== frame.user_id) return void this.disconnectUser();
        this.userId = frame.user_id;
        this.sync.welcome(frame);
        this.aiActivity.replace(frame.ai);
        break;
      case 'events':
        this.sync.applyLive(frame.events);
        break;
      case 'typing':
        this.channelManager.get(frame.signal.cid)?.typing.receive(frame.signal);
        break;
      case 'ai':
        this.aiActivity.receive(frame.signal);
        break;
      case 'pong':
        this.emit({ type: 'health.check' });
    }
  }

  private async recover(isReconnection: boolean): Promise<void> {
    this.emit({ type: 'health.check' });
    await this.channelManager.recover();
    this.threads.recover();
    if (isReconnection && this.wsConnection.isHealthy) this.emit({ type: 'connection.recovered' });
  }

  private forgetUser(): void {
    // With a store, a user who was never connected may have written something.
    if (!this.sync.cursor && !(this.offlineDb && this.sessionUserId)) return;
    this.sync.cursor = undefined;
    this.channelManager.clear();
    this.threads.clear();
    this.polls.clear();
    this.reminders.clear();
    this.messageComposerCache.clear();
    this.unsentFiles.clear();
    this.messageDeliveryReporter.clear();
  }
}
