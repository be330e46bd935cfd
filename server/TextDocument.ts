/** An open text document: its text, where it stands on the pages, and the views that people have of it. */

import type { Download } from './files/formats';
import { Shelf } from './files/Shelf';
import type { Area } from './layout/changedArea';
import { PAGE_WIDTH, PageLayout } from './layout/PageLayout';
import { type Paragraph, TextModel } from './text/TextModel';
import { TileStore } from './tiles/TileStore';
import { type Client, View } from './View';

export class TextDocument {
	readonly text: TextModel;
	readonly layout: PageLayout;
	readonly tiles: TileStore;
	readonly views = new Map<number, View>();
	/** What has changed since the views were last told. */
	readonly changedAreas: Area[] = [];
	/** How many pages the views know of. */
	toldPageCount: number;
	/** Uploaded, and not in the document yet: characters of pictures. */
	readonly staged = new Shelf<string>();
	/** Made of the document, and ready to be fetched. */
	readonly downloads = new Shelf<Download>();
	/** Somebody has changed the text since it was last saved on purpose. */
	isModified = false;
	/** Called after each change of the text. */
	onEdited: () => void = () => {};
	/** Stores the text now, and says whether that worked. */
	onSave: () => boolean = () => true;
	private latestViewId = 0;

	constructor(
		readonly name: string,
		paragraphs: readonly Paragraph[],
		/** Numbers invalidations and tile answers, over all documents. */
		readonly nextNumber: () => number,
	) {
		this.text = new TextModel(paragraphs);
		this.layout = new PageLayout(this.text.paragraphs);
		this.toldPageCount = this.layout.pageCount;
		this.tiles = new TileStore(this.layout);
		this.text.onChange = (change) => {
			const heightBefore = this.layout.height;
			const area = this.layout.update(change);
			if (area) this.noteChange(area);
			// Pages have come or gone, with all their paper.
			const [top, bottom] = [heightBefore, this.layout.height].sort((a, b) => a - b);
			if (top < bottom) this.noteChange({ left: 0, right: PAGE_WIDTH, top, bottom });
			this.isModified = true;
			this.onEdited();
		};
	}

	join(client: Client, userName: string | undefined, pageId?: string): View {
		const view = new View(this, ++this.latestViewId, userName ?? this.freeUserName(), client, pageId);
		this.views.set(view.id, view);
		this.text.followers.add(view.caret).add(view.anchor);
		return view;
	}

	/** The view that a page had before its connection was cut. The server may not have noticed the cut yet. */
	viewOfPage(pageId: string | undefined): View | undefined {
		return pageId ? [...this.views.values()].find((view) => view.pageId === pageId) : undefined;
	}

	leave(view: View): void {
		view.tiles.clear();
		this.views.delete(view.id);
		this.text.followers.delete(view.caret);
		this.text.followers.delete(view.anchor);
	}

	save(): boolean {
		const isStored = this.onSave();
		if (isStored) this.isModified = false;
		return isStored;
	}

	private noteChange(area: Area): void {
		this.tiles.invalidate(area);
		this.changedAreas.push(area);
	}

	/** "UserA" and on, the first that nobody here has. */
	private freeUserName(): string {
		const taken = new Set([...this.views.values()].map(({ userName }) => userName));
		for (let i = 0; ; i++) {
			const name = `User${i < 26 ? String.fromCharCode(65 + i) : i + 1}`;
			if (!taken.has(name)) return name;
		}
	}
}
