/** Shows and hides what leads through a text. Without a word of what is wanted, the other of the two. */

import { argumentIn } from '../../messages/arguments';
import type { PageView } from '../../text/pageSetup';
import type { DialogWindow } from '../DialogWindow';
import { Navigator } from './Navigator';
import { QuickFind } from './QuickFind';

/**
 * Makes a command for each pane that opens or closes it, and one that selects a comment in an open
 * Navigator. Whether a pane is open is looked up by its class among the view's dialogs, so no
 * state is kept here.
 */
type Pane = new (view: PageView) => DialogWindow<PageView>;

const panes: [name: string, pane: Pane][] = [
	['Navigator', Navigator],
	['QuickFind', QuickFind],
];

type Command = [name: string, run: (view: PageView, args?: unknown) => void];

export const navigationCommands: Command[] = [
	...panes.map(
		([name, Pane]): Command => [
			`.vyx:${name}`,
			(view, args) => {
				const open = [...view.dialogs.values()].find((dialog) => dialog instanceof Pane);
				// Without an argument an open pane gives "false" and a closed one "true". Any word
				// but "true" closes.
				const wanted = argumentIn(args, name) ?? String(!open);
				view.switches.set(`.vyx:${name}`, wanted === 'true');
				if (wanted !== 'true') open?.close();
				else if (!open) new Pane(view).open();
			},
		],
	),
	[
		'.vyx:NavigatorSelectComment',
		(view, args) => {
			const navigator = [...view.dialogs.values()].find((dialog) => dialog instanceof Navigator);
			navigator?.showComment(Number(argumentIn(args, 'CommentId')));
		},
	],
];
