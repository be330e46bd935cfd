/** One person's view of a text that stands on pages: its pictures, its spelling, and what the rulers show. */

import { unlinkCitations } from '../../src/protocol/citations';
import { fromTwips, horizontalRuler, tabStopList, verticalRuler } from '../../src/protocol/rulers';
import { reportChanges } from '../comments/recordedChanges';
import { tellOfChanges, tellOfComments } from '../comments/tell';
import { reportTextComments } from '../comments/textComments';
import type { PageLayout } from '../layout/PageLayout';
import { History } from '../undo/History';
import { type Person, usable, type View } from '../View';
import { SpellingWaves } from '../vectors/SpellingWaves';
import { indentsAt } from './looks/indents';
import { PictureSelection } from './pictures/PictureSelection';
import type { TextDocument } from './TextDocument';
import type { Position } from './TextModel';
import { TextView } from './TextView';

/**
 * Usable only while the document has recorded changes. The names lack the prefix, which
 * `usableCommands` puts before them.
 */
const resolvingChanges = [
	'AcceptTrackedChanges',
	...['AcceptTrackedChange', 'AcceptTrackedChangeToNext', 'AcceptAllTrackedChanges', 'NextTrackedChange'],
	...['RejectTrackedChange', 'RejectTrackedChangeToNext', 'RejectAllTrackedChanges', 'PreviousTrackedChange'],
];

export class PagesView extends TextView {
	override readonly pictures: PictureSelection;
	/**
	 * Both callbacks look up `ownDocument` when they are called, not while the view is still being
	 * built.
	 */
	readonly waves = new SpellingWaves(
		this,
		() => this.ownDocument.nextVersion(),
		(paragraph) => this.ownDocument.entryOf(paragraph),
	);

	constructor(
		private readonly ownDocument: TextDocument,
		private readonly pages: PageLayout,
		...person: Person
	) {
		// The document is passed twice, as it is both the open document and its own single written
		// part. Each view gets a history of its own, so people undo their own edits.
		super(ownDocument, ownDocument, new History(ownDocument), ...person);
		this.pictures = new PictureSelection(this, pages);
	}

	override leave(): void {
		super.leave();
		this.pictures.leave();
	}

	/**
	 * Passing the view lets `SeenText` tell this person's own changes, which the client already
	 * counts in its places, from those of others, which still have to be applied.
	 */
	override placeNow(place: Position, version: number): Position {
		return this.ownDocument.seen.placeNow(this, version, place);
	}

	/**
	 * Put together anew at each reading, from the caret, the selected picture and the document.
	 * Later entries replace those of the same name from `super.states`.
	 */
	override get states() {
		const { left, right, firstLine } = indentsAt(this);
		// Pages are counted from 0 inside, but people are shown numbers from 1: index 2 reads
		// "Page 3".
		const page = this.pages.pageOf(this.caret) + 1;
		return {
			...super.states,
			'.vyx:ControlCodes': this.showsCodes,
			'.vyx:TrackChanges': this.isTracking,
			...this.usableCommands,
			'.vyx:LeftRightParaMargin': JSON.stringify({ left, right, firstLine }),
			StatePageNumber: `Page ${page} of ${this.pages.pageCount}`,
		};
	}

	/**
	 * Each group of commands hangs on one condition: recorded changes, comments, citations or a
	 * selected picture. Commands that fail theirs are still listed, as unusable, so that clients
	 * hear of it when the last comment goes, for one.
	 */
	private get usableCommands(): Record<string, string> {
		const { recorded, comments, citations } = this.ownDocument;
		const states = (names: string[], isUsable: boolean) =>
			names.map((name) => [`.vyx:${name}`, usable(isUsable)]);
		return Object.fromEntries([
			...states(resolvingChanges, !recorded.isEmpty),
			...states(['ReplyComment', 'DeleteComment'], comments.list.length > 0),
			[unlinkCitations, usable(citations.list.length > 0)],
			...states(['TransformDialog', 'GraphicDialog'], this.pictures.picture !== undefined),
		]);
	}

	override tell(author: View, wasInput: boolean): void {
		// Ahead of the caret, which leads to what is said at its place.
		if (this.told.comments) tellOfComments(this, reportTextComments(this.ownDocument));
		if (this.told.changes)
			tellOfChanges(this, reportChanges(this.ownDocument, author.userName, this.language));
		this.pictures.follow();
		super.tell(author, wasInput);
		this.pictures.tell();
		const { width, height, text } = this.pages.page;
		// `text.right` is measured from the left edge of the page, while rulers take the margin.
		// On a page 12000 wide with text from 1500 to 10500, both margins are 1500 before the
		// conversion.
		const [pageWidth, left, right] = [width, text.left, width - text.right].map(fromTwips);
		// The same from top to bottom: the lower margin is what remains of the height under the
		// text.
		const [pageHeight, upper, lower] = [height, text.top, height - text.bottom].map(fromTwips);
		this.sendNews(horizontalRuler.write({ pageWidth, left, right }));
		this.sendNews(verticalRuler.write({ pageHeight, upper, lower }));
		this.sendNews(tabStopList.write({ tabStops: [...indentsAt(this).tabStops] }));
	}
}
