/*
 * Follows two recorded changes, one from the file and one typed, through edits around them, a
 * comment, an acceptance and its undo. Ada's view does all the typing, but the name given to
 * `changes` becomes the author of whatever is new since the last report. The order of the steps
 * therefore matters: each report settles the numbers and authors that the next one expects.
 */
import { expect, test } from 'vitest';
import { readPlain } from '../text/copying/html';
import { readStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import type { TextView } from '../text/TextView';
import { changeCommands } from '../text/writing/changes';
import { type } from '../text/writing/editing';
import { reportChanges } from './recordedChanges';

const client = { send() {}, sendBinary() {} };

test('a change keeps its number, its author and what is said of it, whatever happens around it', () => {
	const document = new TextDocument('test', readStored('one <del>two</del> three\n'), () => 1);
	const ada: TextView = document.join(client, 'Ada');
	const run = (command: string, args?: object) =>
		changeCommands.find(([name]) => name === command)![1](
			ada as Parameters<(typeof changeCommands)[0][1]>[0],
			args,
		);
	// An empty comment leaves a comma at the end of the line.
	const changes = (author = 'Ben') =>
		reportChanges(document, author).map(({ index, author, description, comment }) =>
			[index, author, description, comment].join(),
		);
	run('.vyx:TrackChanges');
	// The end of 'one two three': the deleted word still counts.
	ada.moveTo({ paragraph: 0, offset: 13 });
	type(ada, readPlain(' four'));
	const [old, recorded] = ['1,Unknown author,Deleted “two”,', '2,Ada,Inserted “ four”,'];
	expect(changes('Ada')).toEqual([old, recorded]);

	run('.vyx:CommentChangeTracking', { ChangeTrackingId: { value: 2 }, Text: { value: 'Why?' } });
	ada.moveTo({ paragraph: 0, offset: 0 });
	type(ada, readPlain('So\n'));
	// Numbers go by when a change was first reported, the list by where it stands, so 3 comes
	// first.
	expect(changes()).toEqual(['3,Ben,Inserted “So”,', old, `${recorded}Why?`]);

	run('.vyx:AcceptTrackedChange', { AcceptTrackedChange: { value: '2' } });
	expect(changes()).toHaveLength(2);
	// The record outlives the acceptance, so undo brings back its number and comment.
	ada.history.undo();
	expect(changes()[2]).toBe(`${recorded}Why?`);

	// What somebody writes right in front of a change doesn't make it theirs.
	ada.moveTo({ paragraph: 1, offset: 4 });
	type(ada, readPlain('Z'));
	expect(changes('Cleo').slice(1)).toEqual(['4,Cleo,Inserted “Z”,', old, `${recorded}Why?`]);
});
