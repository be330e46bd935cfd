/** What people who want to write in the same object want of each other. */

import { textEditCommands } from '../../src/protocol/objects/textLocks';
import { argumentIn } from '../messages/arguments';
import { tellViews } from '../reports';
import type { SlidesView } from '../slides/SlidesView';

/**
 * The result is the locks' own answer, false where nothing came of the command.
 */
type Run = (view: SlidesView, args?: unknown) => boolean;

/**
 * The view at the other end: whoever has the text, wants it or gets it back.
 */
const otherView = (args: unknown) => Number(argumentIn(args, 'ViewId'));
const objectId = (args: unknown) => String(argumentIn(args, 'ObjectId'));

export const textLockCommands: readonly (readonly [name: string, run: Run])[] = [
	[
		textEditCommands.request,
		(view, args) => {
			// Comes before the locks are touched. Rejecting and giving back go without this check.
			view.history.checkRight();
			return view.document.textLocks.request(view, otherView(args), objectId(args));
		},
	],
	[textEditCommands.reject, (view, args) => view.document.textLocks.reject(view, otherView(args))],
	[
		textEditCommands.takeOver,
		(view, args) => {
			view.history.checkRight();
			const { document } = view;
			// Handed over for the locks to call, so this code doesn't decide whether or when the
			// views are told.
			const tell = () => tellViews(document, view, false);
			return document.textLocks.takeOver(view, otherView(args), objectId(args), tell);
		},
	],
	[
		textEditCommands.giveBack,
		(view, args) => {
			const { document } = view;
			const tell = () => tellViews(document, view, false);
			return document.textLocks.giveBack(view, otherView(args), objectId(args), tell);
		},
	],
];
