export interface TraceEntry {
  name: string;
  value: unknown;
  at: number;
}

const MAX_ENTRIES = 200;

/** The last things that happened in a call, for whoever looks into a fault. They stay on the phone. */
export class Tracer {
  private latest: TraceEntry[] = [];

  get entries(): readonly TraceEntry[] {
    return this.latest;
  }

  trace(name: string, value: unknown): void {
    this.latest = [...this.latest, { name, value, at: Date.now() }].slice(-MAX_ENTRIES);
  }
}
