export type LogLevel = 'debug' | 'info' | 'warn' | 'error';
export type Logger = Record<LogLevel, (text: string, ...details: unknown[]) => void>;
export type LogSink = (level: LogLevel, name: string, text: string, ...details: unknown[]) => void;

const toConsole: LogSink = (level, name, text, ...details) => {
  if (level === 'warn' || level === 'error') console[level](`[${name}]: ${text}`, ...details);
};

const loggers = new Map<string, Logger>();
let sink = toConsole;

function createLogger(name: string): Logger {
  const at =
    (level: LogLevel) =>
    (text: string, ...details: unknown[]) =>
      sink(level, name, text, ...details);
  return { debug: at('debug'), info: at('info'), warn: at('warn'), error: at('error') };
}

export const videoLoggerSystem = {
  getLogger(name: string): Logger {
    const logger = loggers.get(name) ?? createLogger(name);
    loggers.set(name, logger);
    return logger;
  },

  /** Takes every line in place of the console, which shows only warnings and errors. Gives the undo. */
  setSink(next: LogSink): () => void {
    const previous = sink;
    sink = next;
    return () => {
      sink = previous;
    };
  },
};
