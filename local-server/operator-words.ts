import { networkInterfaces } from 'node:os';
import { basename, dirname } from 'node:path';
import { DataFileFault } from './storage/database';

/* Messages on the console, in the language of the system. */

interface Whereabouts {
  url: string;
  dataDir: string;
  /** The address on which the server listens. */
  host: string;
  /** None if the operator has chosen a port. */
  usualPort?: number;
}

/** Tells where the game can be opened, where its data is stored and how friends can join. */
export function describeStart({ url, dataDir, host, usualPort }: Whereabouts): string {
  const { port } = new URL(url);
  const isOpen = host === '0.0.0.0' || host.includes(':');
  const doors = (isOpen ? ownAddresses() : [host]).map((address) => `http://${address}:${port}/`).join(' ');
  const isWindows = process.platform === 'win32';
  const command = isWindows ? "$env:HOST='0.0.0.0'; npm start" : 'HOST=0.0.0.0 npm start';
  const friends = /^(127\.|localhost$|::1$)/.test(host)
    ? say(
        `目前只有本机能进入；用 ${command} 向同一网络开放`,
        `only this machine gets in; ${command} lets your network in`,
      )
    : say(`同一网络中可访问 ${doors}`, `${doors} from your network`);
  const isElsewhere = usualPort !== undefined && Number(port) !== usualPort;
  return [
    say(`穹沙冲突已就绪：${url}/`, `Vantor Rift is ready: ${url}/`),
    say(`  数据：${dataDir}`, `  Data:    ${dataDir}`),
    say(`  好友：${friends}`, `  Friends: ${friends}`),
    ...(isOpen && !url.includes('localhost') ? [describeOtherName(port)] : []),
    ...(isElsewhere ? [describeOtherPort(usualPort)] : []),
  ].join('\n');
}

/** Earlier releases named this one once the game was open to a network, so its operator may be a guest there. */
function describeOtherName(port: string): string {
  const url = `http://localhost:${port}/`;
  return say(
    `  游客：若此前在本机用 ${url} 游玩，请继续用它，换了地址浏览器便不认得你`,
    `  Guests:  if you have played at ${url} so far, go on there: at another address, your browser doesn't know you`,
  );
}

/** Browsers keep a guest's key by address, and the port is part of it. */
function describeOtherPort(usualPort: number): string {
  return say(
    `  端口 ${usualPort} 已被占用。换了端口，浏览器不认得原来的游客；关闭占用它的程序后再启动即可继续。`,
    `  Port ${usualPort} is taken. At another port, browsers don't know their guests: free it and start again to go on as before.`,
  );
}

/** Explains why the server could not start and what to do about it. */
export function describeFailure(error: unknown): string {
  const { message, code, port } = error as NodeJS.ErrnoException & { port?: number };
  if (code === 'EADDRINUSE')
    return say(
      `端口 ${port} 已被占用。请用 PORT 另选一个。`,
      `Port ${port} is taken. Choose another with PORT.`,
    );
  if (!(error instanceof DataFileFault))
    return say(`服务器无法启动：${message}`, `The server could not start: ${message}`);
  const { kind, path } = error;
  // It holds what was written last, and would spoil any other data file.
  const log = `${basename(path)}-wal`;
  if (kind === 'damaged')
    return say(
      `数据文件已损坏：${path}\n请先删除旁边的 ${log}（如果有），再放入备份；若将整个文件夹移走，服务器会从空白数据开始。`,
      `The data file is damaged: ${path}\nDelete ${log} beside it, if there is one, and put your backup in. If you move the whole folder away, the server begins anew.`,
    );
  return say(
    `已有另一个服务器在使用这个文件夹：${dirname(path)}\n请先关闭它（或打开了数据文件的程序），也可用 DATA_DIR 另选文件夹。`,
    `Another server already uses this folder: ${dirname(path)}\nStop it, or the program that has the data open, or choose another folder with DATA_DIR.`,
  );
}

export function describeOverload(matches: number): string {
  const time = new Date().toISOString();
  return say(
    `${time} 同时进行的 ${matches} 场对战超出了这台机器的能力，对战会变慢。`,
    `${time} The matches on this machine (${matches}) are more than it has time for, so they run slowly.`,
  );
}

function ownAddresses(): string[] {
  return Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
}

function say(zh: string, en: string): string {
  return Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh') ? zh : en;
}
