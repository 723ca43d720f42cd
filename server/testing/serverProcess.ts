import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';

export interface ServerProcess {
  child: ChildProcess;
  port: number;
  /** All that it printed so far. */
  output(): string;
  /** Gives the exit code. */
  end(signal: NodeJS.Signals): Promise<number | null>;
}

/** Runs a program that prints "running at <address>", as the server's own entry does. */
export async function spawnServer(
  env: Record<string, string>,
  { entry = path.join(__dirname, '..', 'main.ts'), nodeOptions = [] as string[] } = {},
): Promise<ServerProcess> {
  const child = spawn(process.execPath, ['--import', 'tsx', ...nodeOptions, entry], {
    cwd: path.join(__dirname, '..', '..'),
    env: {
      ...process.env,
      HOST: '127.0.0.1',
      VINTO_RELAY_PORT: '0',
      VINTO_TLS_CERT: '',
      VINTO_TLS_KEY: '',
      ...env,
    },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  });
  const exited = once(child, 'close');
  let output = '';
  const port = await new Promise<number>((resolve, reject) => {
    const read = (chunk: Buffer) => {
      output += chunk;
      const found = /running at \S+:(\d+)\n/.exec(output);
      if (found) resolve(Number(found[1]));
    };
    child.stdout!.on('data', read);
    child.stderr!.on('data', read);
    exited.then(() => reject(new Error(`The server did not start: ${output}`)), reject);
  });
  const end = async (signal: NodeJS.Signals) => {
    child.kill(signal);
    return (await exited)[0];
  };
  return { child, port, output: () => output, end };
}
