/**
 * The citations of a text. Each knows what it says: whoever writes into one, or deletes it, has made it a text like any
 * other. They last as long as the document is open.
 */

import type { StoredCitation } from '../../src/protocol/citations';
import { readPlain, writePlain } from '../text/copying/html';
import { comparePositions, type Position, type Range, type TextModel } from '../text/TextModel';
import type { Edit } from '../undo/edits';

interface Version {
	edit: Edit;
	citation: StoredCitation;
	/** Behind its text; it stays there when others write. */
	end: Position;
}

export class Citations {
	/** By their ids. Those whose edit is undone don't count. */
	private readonly versions = new Map<string, Version[]>();

	constructor(private readonly text: TextModel) {}

	add(edit: Edit, citation: StoredCitation, end: Position): void {
		const follower = { ...end };
		this.text.followers.add(follower);
		const versions = this.versions.get(citation.Id) ?? [];
		this.versions.set(citation.Id, [...versions, { edit, citation, end: follower }]);
	}

	/** In the order of the text. */
	get list(): StoredCitation[] {
		return [...this.versions.keys()]
			.flatMap((id) => this.find(id) ?? [])
			.sort((a, b) => comparePositions(a.place.from, b.place.from))
			.map(({ citation }) => citation);
	}

	find(id: string): { citation: StoredCitation; place: Range } | undefined {
		const version = this.versions.get(id)?.findLast(({ edit }) => !edit.undone);
		const place = version && placeOf(this.text, version);
		return place && { citation: version.citation, place };
	}

	/** What they say stays in the text. */
	unlink(): void {
		for (const { end } of [...this.versions.values()].flat()) this.text.followers.delete(end);
		this.versions.clear();
	}
}

/** Nothing where the text says something else by now. */
function placeOf(text: TextModel, { citation, end }: Version): Range | undefined {
	const lines = readPlain(citation.Text).map(({ runs }) => runs.map((run) => run.text).join(''));
	const [first, last] = [lines[0].length, lines.at(-1)!.length];
	const [start, stop] = [end.paragraph - lines.length + 1, end.paragraph + lines.length - 1];
	const isOneLine = lines.length === 1;
	const places = [
		{
			from: {
				paragraph: start,
				offset: (isOneLine ? end.offset : (text.paragraphs[start]?.text.length ?? 0)) - first,
			},
			to: { ...end },
		},
		// Text that comes back after it was deleted stands behind the place that was left.
		{ from: { ...end }, to: { paragraph: stop, offset: isOneLine ? end.offset + last : last } },
	];
	return places.find(({ from, to }) => {
		if (from.paragraph < 0 || from.offset < 0 || to.paragraph >= text.paragraphs.length) return false;
		return writePlain(text.read(from, to)) === lines.join('\n');
	});
}
