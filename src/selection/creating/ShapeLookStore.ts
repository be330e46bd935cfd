/** Keeps in the browser what the shapes look like that people have made: the next document has them from the start. */

import { Range2D } from '../../geometry/Range2D';
import type { ShapeLook } from './ShapeLook';

type StoredLook = Omit<ShapeLook, 'box' | 'grows'> & { box: number[]; grows?: StoredLook };

interface StoredKey {
	key: string;
	/** By their commands. */
	looks: Record<string, StoredLook>;
}

/** Milliseconds. */
const WRITE_DELAY = 1000;

export class ShapeLookStore {
	static readonly storageName = 'vexa-shape-looks';
	/** What is stored in another one is dropped. */
	static readonly format = 1;
	/** So many keep their looks, those that were written last. */
	static readonly keys = 4;
	static writing: number | null = null;

	/** The one written last comes first. */
	static read(): StoredKey[] {
		try {
			const stored = JSON.parse(localStorage.getItem(ShapeLookStore.storageName) ?? 'null');
			const isReadable = stored?.format === ShapeLookStore.format && Array.isArray(stored.keys);
			return isReadable ? stored.keys : [];
		} catch {
			return [];
		}
	}

	static load(key: string): Map<string, ShapeLook> {
		const { looks = {} } = ShapeLookStore.read().find((stored) => stored?.key === key) ?? {};
		return new Map(
			Object.entries(looks ?? {}).flatMap(([command, stored]) => {
				const look = ShapeLookStore.lookOf(stored);
				return look ? [[command, look] as const] : [];
			}),
		);
	}

	/** A moment later, as several often follow each other. */
	static save(key: string, looks: ReadonlyMap<string, ShapeLook>): void {
		ShapeLookStore.callOff();
		ShapeLookStore.writing = window.setTimeout(() => {
			ShapeLookStore.writing = null;
			const kept = [...looks].map(([command, look]) => [command, ShapeLookStore.keptOf(look)]);
			const others = ShapeLookStore.read().filter((stored) => stored?.key !== key);
			const keys = [{ key, looks: Object.fromEntries(kept) }, ...others].slice(0, ShapeLookStore.keys);
			try {
				const value = JSON.stringify({ format: ShapeLookStore.format, keys });
				localStorage.setItem(ShapeLookStore.storageName, value);
			} catch {
				// It is full or blocked: the looks hold as long as the page.
			}
		}, WRITE_DELAY);
	}

	static clear(): void {
		ShapeLookStore.callOff();
		try {
			localStorage.removeItem(ShapeLookStore.storageName);
		} catch {
			// Nothing could be stored there either.
		}
	}

	private static callOff(): void {
		if (ShapeLookStore.writing !== null) clearTimeout(ShapeLookStore.writing);
		ShapeLookStore.writing = null;
	}

	static lookOf(stored: Partial<StoredLook> | undefined): ShapeLook | undefined {
		const { box, primitives, entry, asWideAsHigh, edit, grows } = stored ?? {};
		if (!Array.isArray(box) || box.length !== 4 || !Array.isArray(primitives) || !entry) return undefined;
		const growing = grows && ShapeLookStore.lookOf(grows);
		return {
			box: Range2D.fromArray(box)!,
			primitives,
			asWideAsHigh: asWideAsHigh === true,
			entry,
			...(edit && { edit }),
			...(growing && { grows: growing }),
		};
	}

	static keptOf({ box, grows, ...look }: ShapeLook): StoredLook {
		return { ...look, box: box.toArray(), ...(grows && { grows: ShapeLookStore.keptOf(grows) }) };
	}
}
