/**
 * The last pictures of scenes that stay as they are. Without a graphics card a large one takes a third of a second, and
 * whoever writes beside it must not wait for that with each letter.
 */

interface KeptPicture {
	/** All that it shows; when one of them is another, it is out of date. */
	readonly shown: readonly unknown[];
	/** Made once the same is asked for again: what changes all the time isn't worth a copy. */
	picture?: OffscreenCanvas;
}

/** Of all pictures together. */
const MOST_PIXELS = 4096 * 4096;
/** Those counted that have no picture yet. */
const MOST = 100;

export class KeptPictures {
	/** From the one that was used first. */
	private readonly kept = new Map<string, KeptPicture>();

	/** Draws with `draw`, which answers whether its picture may be kept, or takes the picture that there is. */
	take(
		name: string,
		shown: readonly unknown[],
		width: number,
		height: number,
		draw: () => { surface: OffscreenCanvas; isComplete: boolean },
	): OffscreenCanvas {
		const before = this.kept.get(name);
		const isSame =
			before?.shown.length === shown.length && before.shown.every((value, at) => value === shown[at]);
		this.kept.delete(name);
		if (isSame && before.picture) {
			this.kept.set(name, before);
			return before.picture;
		}
		const { surface, isComplete } = draw();
		const entry: KeptPicture = { shown };
		if (isSame && isComplete) entry.picture = copyOf(surface, width, height);
		if (isComplete) this.kept.set(name, entry);
		this.keepWithinLimit();
		return entry.picture ?? surface;
	}

	clear(): void {
		this.kept.clear();
	}

	private keepWithinLimit(): void {
		const pixelsOf = ({ picture }: KeptPicture) => (picture ? picture.width * picture.height : 0);
		let pixels = [...this.kept.values()].reduce((sum, entry) => sum + pixelsOf(entry), 0);
		for (const [name, entry] of this.kept) {
			if (pixels <= MOST_PIXELS && this.kept.size <= MOST) return;
			this.kept.delete(name);
			pixels -= pixelsOf(entry);
		}
	}
}

/** A drawing is in the corner of its surface, which the next one needs. */
function copyOf(surface: OffscreenCanvas, width: number, height: number): OffscreenCanvas {
	const copy = new OffscreenCanvas(width, height);
	copy.getContext('2d')?.drawImage(surface, 0, 0);
	return copy;
}
