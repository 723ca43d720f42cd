import { type NewPoll, optionKey, POLL_LIMITS, type PollRules } from '../../protocol';
import { generateRandomId, reuse } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import { CanceledError } from '../http/errors';
import { publishContent } from '../store/publish';
import { StateStore } from '../store/StateStore';

export const POLL_COMPOSER_VALIDATION_CODE = {
  optionDuplicate: 'option-duplicate',
  optionEmpty: 'option-empty',
  optionTooLong: 'option-too-long',
} as const;

export interface PollDraftOption {
  /** Stays with its option wherever that moves. */
  id: string;
  text: string;
}

export interface PollDraft extends Omit<PollRules, 'max_votes_allowed'> {
  name: string;
  options: PollDraftOption[];
  /** As typed; empty for no limit. */
  max_votes_allowed: string;
}

export interface PollOptionError {
  code: string;
  message: string;
}

export interface PollComposerState {
  data: PollDraft;
  /** By option id. */
  errors: { options?: Record<string, PollOptionError> };
}

type Fields = Partial<Omit<PollDraft, 'options'>> & {
  options?: PollDraftOption[] | { index: number; text: string };
};

/** Where the form offers a limit of votes for each person. */
export const VOTE_LIMIT_RANGE = { min: 2, max: 10 };

const emptyOption = (): PollDraftOption => ({ id: generateRandomId(), text: '' });

const emptyPoll = (): PollComposerState => ({
  data: {
    name: '',
    options: [emptyOption()],
    max_votes_allowed: '',
    enforce_unique_vote: true,
    voting_visibility: 'public',
    allow_user_suggested_options: false,
    allow_answers: false,
  },
  errors: {},
});

const isBlank = ({ text }: PollDraftOption) => !text.trim();

/** Until the poll is full there is a blank option to type the next one into, and one below the last that was typed. */
function withRoom(options: PollDraftOption[], writtenAt?: number) {
  const last = options.at(-1);
  const hasRoom = last && writtenAt === options.length - 1 ? isBlank(last) : options.some(isBlank);
  return hasRoom || options.length >= POLL_LIMITS.options ? options : [...options, emptyOption()];
}

function errorOf(option: PollDraftOption, at: number, all: PollDraftOption[]): PollOptionError | undefined {
  const { optionDuplicate, optionEmpty, optionTooLong } = POLL_COMPOSER_VALIDATION_CODE;
  if (isBlank(option))
    return all.slice(at).every(isBlank) ? undefined : { code: optionEmpty, message: 'Option is empty' };
  if (all.slice(0, at).some(({ text }) => optionKey(text) === optionKey(option.text)))
    return { code: optionDuplicate, message: 'Option already exists' };
  if (option.text.trim().length > POLL_LIMITS.option_length)
    return { code: optionTooLong, message: `At most ${POLL_LIMITS.option_length} characters` };
  return undefined;
}

const errorsOf = (options: PollDraftOption[]) =>
  options.flatMap((option, at) => {
    const error = errorOf(option, at, options);
    return error ? [[option.id, error] as const] : [];
  });

const isAboutEmptiness = ({ code }: PollOptionError) => code === POLL_COMPOSER_VALIDATION_CODE.optionEmpty;

/** 0 for no limit. A single vote is taken as well: it is what one step up from the emptied field gives. */
function limitOf(typed: string): number {
  if (!typed.trim()) return 0;
  const { min, max } = VOTE_LIMIT_RANGE;
  return Math.min(max, Math.max(1, Math.round(Number(typed)) || min));
}

/** The poll that is being written in a message composer. */
export class PollComposer {
  readonly state = new StateStore(emptyPoll());
  /** The id that the poll gets. It is another after every change, so submitting one form twice makes one poll. */
  id = generateRandomId();
  /** How often the form was thrown away. */
  private resets = 0;

  constructor(private readonly onReset: () => void) {}

  /** Blank options are left out, and so stand in nobody's way. */
  get canCreatePoll(): boolean {
    const { name, options } = this.data;
    const hasFault = errorsOf(options).some(([, error]) => !isAboutEmptiness(error));
    return Boolean(name.trim()) && !options.every(isBlank) && !hasFault;
  }

  /** In the form that the service takes. */
  get content(): NewPoll {
    const { name, options, max_votes_allowed, ...rules } = this.data;
    return {
      ...rules,
      name: name.trim(),
      options: options.map(({ text }) => text.trim()).filter(Boolean),
      max_votes_allowed: rules.enforce_unique_vote ? 0 : limitOf(max_votes_allowed),
    };
  }

  /** `options` as a list replaces the list; as an index and a text it rewrites one option. */
  async updateFields({ data: { options = this.data.options, ...fields } }: { data: Fields }): Promise<void> {
    const list = Array.isArray(options)
      ? withRoom(options)
      : withRoom(
          this.data.options.map((old, at) => (at === options.index ? { ...old, text: options.text } : old)),
          options.index,
        );
    const data = reuse(this.data, { ...this.data, ...fields, options: list });
    if (data !== this.data) this.id = generateRandomId();
    // An option that is emptied to be written anew is not called empty before it is left.
    const shown = this.state.getLatestValue().errors.options;
    const errors = errorsOf(data.options).filter(([id, error]) => !isAboutEmptiness(error) || shown?.[id]);
    publishContent(this.state, { data, errors: { options: Object.fromEntries(errors) } });
  }

  async handleFieldBlur(field: 'name' | 'options' | 'max_votes_allowed'): Promise<void> {
    if (field === 'options')
      publishContent(this.state, { errors: { options: Object.fromEntries(errorsOf(this.data.options)) } });
    if (field === 'max_votes_allowed')
      await this.updateFields({
        data: { max_votes_allowed: `${limitOf(this.data.max_votes_allowed) || ''}` },
      });
  }

  /** Makes the poll on the service, and gives its id. A creation that outlasts its form counts as cancelled. */
  async create(channel: ChatChannel): Promise<string> {
    const { id, content, resets } = this;
    const client = channel.getClient();
    const { poll } = await client.api.write('createPoll', { cid: channel.requireCid(), id, poll: content });
    client.polls.take(poll);
    if (resets !== this.resets) throw new CanceledError();
    return id;
  }

  /** Back to an empty poll. One that was created but not sent is dropped. */
  initState(): void {
    this.id = generateRandomId();
    this.resets += 1;
    this.onReset();
    this.state.next(emptyPoll());
  }

  private get data(): PollDraft {
    return this.state.getLatestValue().data;
  }
}
