/** What all slides have in common. It lies between their background and what is on them, and takes objects, but no text. */

import type { Counters } from '../objects/Counters';
import type { StoredObject } from '../objects/fields';
import type { DrawnPage } from '../objects/pages';
import type { Edit } from '../undo/edits';
import { type Design, objectsOf } from './designs';
import type { SlideIds } from './ids';
import { Slide } from './Slide';
import { type PageSize, USUAL_SIZE } from './size';

const ACCENT: StoredObject = {
	kind: 'shape',
	shape: 'BasicShapes.rectangle',
	transform: [240, 0, 0, USUAL_SIZE.height, 0, 0],
	fill: { color: '#116ADE' },
};

type Entries = ReturnType<DrawnPage['entries']>;

export class MasterPage extends Slide {
	/** How it was opened. */
	private readonly first: string;

	constructor(
		private readonly changed: readonly StoredObject[] | undefined,
		counters: Counters,
		size: { readonly value: PageSize },
		ids?: SlideIds,
	) {
		const objects = changed ?? [{ ...ACCENT, id: ids?.objects?.[0] }];
		super({ isHidden: false, paragraphs: [{ style: 'text', runs: [] }], objects, ids }, counters, {}, size);
		this.first = JSON.stringify(this.ownStored);
	}

	private get ownStored(): StoredObject[] {
		return this.own.map((object) => object.toStored(false));
	}

	/** It has no text of its own. */
	private get own() {
		return this.objects.objects.filter(({ id }) => id !== this.objectId);
	}

	override get ids(): SlideIds {
		return { ...super.ids, objects: this.own.map(({ id }) => id) };
	}

	/** Nothing for the look that presentations begin with. */
	get designName(): string | undefined {
		return this.own.find(({ fields }) => fields.name)?.fields.name;
	}

	/** In the place of the one before. A video stays. */
	setDesign(edit: Edit, design: Design): void {
		this.objects.remove(edit, ...this.own.filter((object) => object !== this.video));
		for (const object of objectsOf(design, this)) this.objects.insert(edit, object);
	}

	/** It plays in shows, behind all slides that have no background of their own. */
	get video() {
		return this.own.find(({ fields }) => fields.kind === 'media');
	}

	setVideo(edit: Edit, file: string, mimeType: string): void {
		const before = this.video;
		if (before) this.objects.remove(edit, before);
		const transform = [this.width, 0, 0, this.height, 0, 0];
		// Behind all others.
		this.objects.insert(edit, {
			...{ kind: 'media', z: -1, transform },
			media: { file, mimeType, isBackground: true },
		});
	}

	override entries(): Entries {
		return [this.pageEntry(), ...this.content()];
	}

	override entriesToSend(): Entries {
		return this.entries();
	}

	/** Without the page itself. */
	content(withVideo = true): Entries {
		const leftOut = [this.objectId, ...(withVideo ? [] : [this.video?.id])];
		return this.objects.entries().filter(({ entry }) => !leftOut.includes(entry.id));
	}

	/** Nothing as long as nobody has changed it. */
	objectsToStore(): StoredObject[] | undefined {
		const stored = this.ownStored;
		return this.changed || JSON.stringify(stored) !== this.first ? stored : undefined;
	}
}
