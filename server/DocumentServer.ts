/**
 * The document server as one object: tests start it in their own process, `main.ts` for people.
 *
 * The way through it: a `Session` takes each message of a client to its handler, in `messages/` or beside the
 * documents in `sheet/` and `slides/`. That changes an `OpenDocument`, such as a text, which `layout/` puts on pages.
 * The edits of each person are kept so that they can be taken back (`undo/`). The document is drawn when a client asks
 * for tiles (`tiles/`), and `reports.ts` tells everybody what is new.
 */

import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type WebSocket, WebSocketServer } from 'ws';
import { SOCKET_PATH } from '../src/protocol/address';
import { CONSOLE_PATH } from '../src/protocol/console';
import { userOfToken } from '../src/protocol/storage';
import { Console } from './admin/Console';
import { ConsoleLogin } from './admin/login';
import { allowHosts } from './assistant/allowedHosts';
import { serveCompletions } from './assistant/completions';
import type { Provider } from './assistant/provider';
import { chooseProvider } from './assistant/settings';
import { serveLibrary } from './citations/library';
import { serveDesktop } from './desktop/desktopPages';
import { serveDocumentFiles } from './files/documentFiles';
import { Library } from './Library';
import { log } from './log';
import type { OpenDocument } from './OpenDocument';
import { isOwnPage } from './ownPage';
import { FILES, pageFor, servePage } from './page';
import { Session } from './Session';
import { Extensions } from './scripts/Extensions';
import { UserSettings } from './settings/UserSettings';
import { serveSigning } from './signing/signingPages';
import { serveAboutServer } from './storage/aboutServer';
import { serveStorage } from './storage/requests';

const project = fileURLToPath(new URL('..', import.meta.url));
const WELCOME = 'samples/welcome.txt';
/** Larger messages than a paste of this size close the connection. */
const LARGEST_MESSAGE = 20_000_000;
/** Milliseconds in which a connection has to give a sign of life. */
const SILENCE = 30_000;
/** Milliseconds that connections have to end when the server does. */
const PARTING = 1000;

interface ServerOptions {
	/** 0 for any free one. */
	port: number;
	/** Where changed texts are kept. Without it, a folder that the next server on the same port finds again. */
	storage?: string;
	/** The folder of the built client, when it isn't this project's own. */
	client?: string;
	/** The folder in the client's `preset/` that has an administrator's own extensions. */
	preset?: string;
	/** Answers people who ask the assistant. Without one, a stand-in does. */
	provider?: Provider;
	/** Of the console, where the server can also be ended. Without one, each run has its own. */
	adminPassword?: string;
	onShutdown?: () => void;
	/** Of providers that people may have the server ask for them, with their ports. */
	aiHosts?: readonly string[];
}

export interface DocumentServer {
	port: number;
	/** "http://localhost:9980" */
	address: string;
	/** The page with the welcome text. */
	welcomePage: string;
	/** For who looks after the server, with the password for it. */
	console: { page: string; password: string };
	/** The folder of the changed texts. */
	storage: string;
	/** For tests that change something by hand. */
	documentAt(address: string): OpenDocument;
	/** Stores what has changed now, without the usual delay. */
	store(): void;
	/** Stores what has changed and ends all connections. */
	stop(): Promise<void>;
}

export async function startDocumentServer({
	port,
	storage,
	client = join(project, 'dist'),
	preset,
	provider,
	adminPassword,
	onShutdown,
	aiHosts = [],
}: ServerOptions): Promise<DocumentServer> {
	chooseProvider(provider);
	const http = createServer();
	await new Promise<void>((resolve, reject) => {
		http.once('error', reject);
		// Other machines have no business here: the server asks nobody who they are.
		http.listen(port, '127.0.0.1', resolve);
	});
	const { port: boundPort } = http.address() as AddressInfo;
	const folder = storage ?? storageFor(boundPort);
	// Whoever takes any port doesn't ask for the texts of its last user.
	if (!storage && port === 0) rmSync(folder, { recursive: true, force: true });
	allowHosts(`localhost:${boundPort}`, ...aiHosts);
	const library = new Library(join(project, 'samples'), folder);
	const settings = new UserSettings(join(folder, 'settings.json'));
	const extensions = Extensions.in(client, preset);
	const login = new ConsoleLogin(adminPassword);
	const [files, page] = [serveDocumentFiles(library), servePage(client, WELCOME, settings, preset, login)];
	const desktop = serveDesktop(library, FILES);
	http.on('request', (request, response) => {
		if (!URL.canParse(request.url ?? '', 'http://localhost')) {
			response.writeHead(400).end();
			return;
		}
		// There is one version of the client, by whatever word somebody asks for it.
		request.url = request.url!.replace(/^\/browser\/[^/?]+\//, `${FILES}/`);
		const isServed =
			files(request, response) ||
			desktop(request, response) ||
			serveStorage(request, response, library) ||
			serveAboutServer(request, response, library) ||
			serveSigning(request, response) ||
			serveLibrary(request, response) ||
			serveCompletions(request, response);
		if (!isServed) page(request, response);
	});

	const sockets = new WebSocketServer({
		noServer: true,
		maxPayload: LARGEST_MESSAGE,
		// A letter in a long paragraph has 30 KB of drawing sent, which become 2. Tiles are packed already.
		// Messages that don't build on each other may stay as they are when they are short, as most are.
		perMessageDeflate: {
			threshold: 1000,
			serverNoContextTakeover: true,
			zlibDeflateOptions: { level: 3 },
		},
	});
	const consoleSockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
	http.on('upgrade', (request, socket, head) => {
		// From here on nobody else hears that the connection breaks, and who is refused may be gone already.
		socket.on('error', () => {});
		const [pathname] = (request.url ?? '/').split('?');
		const isForConsole = pathname === CONSOLE_PATH && login.isKnown(request);
		const target = isForConsole ? consoleSockets : pathname === SOCKET_PATH ? sockets : undefined;
		if (!target || !isOwnPage(request)) {
			socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n');
			return;
		}
		target.handleUpgrade(request, socket, head, (opened) => target.emit('connection', opened, request));
	});
	const consoles = new Console(http, library, () => onShutdown?.());
	consoleSockets.on('connection', (socket) => consoles.connect(socket));
	const alive = new WeakSet<WebSocket>();
	sockets.on('connection', (socket, { url = '' }) => {
		const token = new URL(url, 'http://localhost').searchParams.get('access_token') ?? '';
		new Session(socket, library, settings, extensions, userOfToken(token));
		alive.add(socket);
		socket.on('pong', () => alive.add(socket));
	});
	sockets.on('error', (error) => log(error.message));
	const watch = setInterval(() => dropSilent(sockets.clients, alive), SILENCE);

	const address = `http://localhost:${boundPort}`;
	return {
		port: boundPort,
		address,
		welcomePage: address + pageFor(WELCOME),
		console: { page: `${address}${FILES}/admin/admin.html`, password: login.password },
		storage: folder,
		documentAt: (address) => library.documentAt(address),
		store: () => library.storeAll(),
		async stop() {
			clearInterval(watch);
			consoles.stop();
			const closed = new Promise((resolve) => http.close(resolve));
			sockets.close();
			await Promise.all(Array.from(sockets.clients, hangUp));
			library.storeAll();
			http.closeAllConnections();
			await closed;
		},
	};
}

/** Each checkout of the project has its own texts. */
function storageFor(port: number): string {
	const checkout = createHash('sha256').update(project).digest('hex').slice(0, 8);
	return join(tmpdir(), `vexa-${checkout}-${port}`);
}

/** What people have typed until they hear of the end is still taken in. */
async function hangUp(socket: WebSocket): Promise<void> {
	const closed = new Promise((resolve) => socket.once('close', resolve));
	const timer = setTimeout(() => socket.terminate(), PARTING);
	socket.close();
	await closed;
	clearTimeout(timer);
}

/** Ends connections whose client has vanished without a word, and asks the others for a sign of life. */
function dropSilent(clients: Iterable<WebSocket>, alive: WeakSet<WebSocket>): void {
	for (const socket of clients) {
		if (alive.delete(socket)) socket.ping();
		else socket.terminate();
	}
}
