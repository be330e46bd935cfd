/**
 * What users have set beside the browser's settings. Keys never leave the server but for what uses them: pages get them as
 * empty texts, and hear only that there are some.
 */

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ViewSettings } from '../../src/protocol/settings';
import { log } from '../log';
import { writeWhole } from '../writeWhole';

/** With the address that each belongs to: nobody has it sent elsewhere by changing that. */
const secrets = {
	zoteroAPIKey: undefined,
	signatureKey: undefined,
	aiProviderAPIKey: 'aiProviderURL',
	aiImageProviderAPIKey: 'aiImageProviderURL',
} as const;
type Secret = keyof typeof secrets;
const secretNames = Object.keys(secrets) as Secret[];

type Records = Map<string, Record<string, unknown>>;

export class ViewRecords {
	private readonly records: Records;
	private readonly keys: Records;

	constructor(private readonly folder: string) {
		this.records = this.read('view.json');
		this.keys = this.read('keys.json');
	}

	/** As pages get them. */
	of(user: string): ViewSettings {
		const keys = this.keys.get(user) ?? {};
		const shown = secretNames.flatMap((name) => [
			[name, ''],
			[`${name}Stored`, Boolean(keys[name])],
		]);
		return { ...this.records.get(user), ...Object.fromEntries(shown) };
	}

	/** Only for what uses it. */
	secretOf(user: string, name: Secret): string | undefined {
		const key = this.keys.get(user)?.[name];
		return typeof key === 'string' ? key : undefined;
	}

	/** An empty key that `…Stored` still tells of stays as it is. */
	update(user: string, settings: ViewSettings): void {
		const before = this.records.get(user) ?? {};
		const known = this.keys.get(user) ?? {};
		const isOwn = (name: string) =>
			!secretNames.some((secret) => name === secret || name === `${secret}Stored`);
		const own = Object.fromEntries(Object.entries(settings).filter(([name]) => isOwn(name)));
		const keys = secretNames.flatMap((name) => {
			const address = secrets[name];
			const isSame = !address || own[address] === before[address];
			const isKept = settings[`${name}Stored`] === true && isSame;
			const key = settings[name] || (isKept && known[name]);
			return key ? [[name, key]] : [];
		});
		this.records.set(user, { ...before, ...own });
		this.keys.set(user, Object.fromEntries(keys));
		this.write('view.json', this.records);
		this.write('keys.json', this.keys);
	}

	private read(name: string): Records {
		try {
			return new Map(JSON.parse(readFileSync(join(this.folder, name), 'utf8')));
		} catch (error) {
			const isNew = (error as NodeJS.ErrnoException).code === 'ENOENT';
			if (!isNew) log(`Starting without the stored ${name}: ${(error as Error).message}`);
			return new Map();
		}
	}

	/** Nobody else on this machine can read it. */
	private write(name: string, records: Records): void {
		try {
			writeWhole(join(this.folder, name), JSON.stringify([...records]));
		} catch (error) {
			log(`Couldn't store ${name}: ${(error as Error).message}`);
		}
	}
}
