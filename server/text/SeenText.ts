/**
 * Clients name places in a text as they see it: with what others had written up to some version, and with all that they
 * have written themselves. Here the same places are found in the text as it is now.
 */

import type { View } from '../View';
import { comparePositions, type Position, type TextParagraph } from './TextModel';

/** Text that has taken the place of other text. */
interface Splice {
	from: Position;
	/** Where the old text ended. */
	to: Position;
	/** Where the new one does. */
	end: Position;
}

interface Change extends Splice {
	version: number;
	/** Nobody yet while a message is being handled. */
	author?: View;
}

/** Whoever is further behind has been away for long, and sees the text anew. */
const KEPT_CHANGES = 1000;

export class SeenText {
	private changes: Change[] = [];

	/** Who holds a page of a later version knows of the change. */
	note(
		version: number,
		first: number,
		before: readonly TextParagraph[],
		now: readonly TextParagraph[],
	): void {
		const splice = difference(textOf(before), textOf(now), first);
		if (!splice) return;
		this.changes.push({ ...splice, version });
		if (this.changes.length > 2 * KEPT_CHANGES) this.changes = this.changes.slice(-KEPT_CHANGES);
	}

	/** What has changed since the last message was this view's doing. */
	signAs(author: View): void {
		for (let at = this.changes.length - 1; at >= 0 && !this.changes[at].author; at--) {
			this.changes[at].author = author;
		}
	}

	placeNow(view: View, version: number, place: Position): Position {
		const others: Splice[] = [];
		for (const change of this.changes) {
			if (change.version < version) continue;
			if (change.author === view) putBefore(others, change);
			else others.push(change);
		}
		return others.reduce(follow, place);
	}
}

/** The others' changes become what they would be, had the view's own one come first. */
function putBefore(others: Splice[], own: Splice): void {
	for (let at = others.length - 1; at >= 0; at--) {
		const { from, to, end } = others[at];
		const ownBefore = moved(own, { from, to: end, end: to });
		others[at] = { from: follow(from, ownBefore), to: follow(to, ownBefore), end: follow(end, own) };
		own = ownBefore;
	}
}

function moved({ from, to, end }: Splice, change: Splice): Splice {
	const start = follow(from, change);
	return { from: start, to: follow(to, change), end: further(end, from, start) };
}

/** The place stays with the text around it. */
function follow(place: Position, { from, to, end }: Splice): Position {
	const order = comparePositions(place, from);
	// Who is at the start of a paragraph stays there when others put one in before it.
	const isPushedDown = order === 0 && place.offset === 0 && end.paragraph > to.paragraph;
	if (order <= 0 && !isPushedDown) return place;
	return comparePositions(place, to) < 0 ? from : further(place, to, end);
}

/** As far behind one place as it was behind another. */
function further({ paragraph, offset }: Position, before: Position, now: Position): Position {
	return {
		paragraph: now.paragraph + paragraph - before.paragraph,
		offset: paragraph === before.paragraph ? now.offset + offset - before.offset : offset,
	};
}

const textOf = (paragraphs: readonly TextParagraph[]) => paragraphs.map(({ text }) => text).join('\n');

function difference(before: string, now: string, first: number): Splice | undefined {
	if (before === now) return undefined;
	const shorter = Math.min(before.length, now.length);
	let start = 0;
	while (start < shorter && before[start] === now[start]) start++;
	let same = 0;
	while (same < shorter - start && before.at(-1 - same) === now.at(-1 - same)) same++;
	const placeIn = (text: string, index: number): Position => {
		const lines = text.slice(0, index).split('\n');
		return { paragraph: first + lines.length - 1, offset: lines.at(-1)!.length };
	};
	return {
		from: placeIn(before, start),
		to: placeIn(before, before.length - same),
		end: placeIn(now, now.length - same),
	};
}
