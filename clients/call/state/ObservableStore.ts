import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';

/** Gives every new subscriber its value at once. */
export type ValueObservable<Value> = Observable<Value> & { getValue(): Value };

/** One record, whose fields change together and are observed one by one. */
export class ObservableStore<Values extends object> {
  private readonly subject: BehaviorSubject<Values>;

  constructor(initial: Values) {
    this.subject = new BehaviorSubject(initial);
  }

  get values(): Values {
    return this.subject.getValue();
  }

  /** For the library itself; views only read. */
  set(patch: Partial<Values>): void {
    const held = this.values;
    const keys = Object.keys(patch) as (keyof Values)[];
    if (keys.some((key) => held[key] !== patch[key])) this.subject.next({ ...held, ...patch });
  }

  protected field<Key extends keyof Values>(key: Key): ValueObservable<Values[Key]> {
    // Read afresh: a subscriber may write again, and those after it must not be handed the older value last.
    const getValue = () => this.values[key];
    return Object.assign(this.subject.pipe(map(getValue), distinctUntilChanged()), { getValue });
  }
}
