/*
 * Takes one store through saving, replaying, dropping a view and clearing, so each expectation
 * rests on what the steps before it left.
 */
import { expect, test } from 'vitest';
import { MessageStore } from './MessageStore';

test('replays in its own order, and never the ends of a selection that is none', () => {
	const store = new MessageStore(['cursor', 'textselection'], ['view', 'lock']);
	const replayed = () => {
		const messages: string[] = [];
		store.forEach((textMsg) => void messages.push(textMsg));
		// Kinds without a message replay as empty strings.
		return messages.filter(Boolean);
	};
	store.save('lock', 'lock: 2', 2);
	store.save('view', 'view: 5', 5);
	store.save('view', 'view: 3', 3);
	// Without an id this counts as an own message, and "view" is no own kind, so it is dropped.
	store.save('view', 'view: mine');
	store.save('textselection', 'textselection: 1, 2, 3, 4');
	store.save('cursor', 'cursor: 1');
	const others = ['view: 3', 'view: 5', 'lock: 2'];
	expect(replayed()).toEqual(['cursor: 1', 'textselection: 1, 2, 3, 4', ...others]);

	store.save('textselection', 'textselection: EMPTY inputSequence=4');
	// The constructor wasn't given these kinds; the replay adds them, hence their place after the
	// listed own ones.
	const noEnds = ['textselectionstart: EMPTY', 'textselectionend: EMPTY'];
	expect(replayed()).toEqual(['cursor: 1', 'textselection: EMPTY inputSequence=4', ...noEnds, ...others]);
	store.removeView(3);
	store.clear(true);
	expect(replayed()).toEqual([...noEnds, 'view: 5', 'lock: 2']);
	store.clear();
	expect(replayed()).toEqual(noEnds);
});
