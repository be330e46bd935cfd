/**
 * How slides come in a show, and what moves on them. The engine fills the galleries. The sidebar can show the same
 * (`docks/SidebarFromNotebookbarPanel.ts`).
 */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, group, separator, stayingTip, toolbox } from '../ribbonItems';
import './effectTabs.css';

export function transitionTab(): WidgetJSON[] {
	// The visible texts are widgets of their own, so the fields repeat them as aria labels. The
	// list of effect options has no visible text at all, just that label, and starts without
	// entries. The two inner containers are rows within the vertical one. The tips D, N, O and A
	// have to differ from G and S, which effects uses on the same tab. The separator at the end
	// parts these fields from the sidebar button that effects appends.
	return effects('transition', _('Transitions'), [
		{
			id: 'transition-timing',
			type: 'container',
			vertical: 'true',
			children: [
				{
					type: 'container',
					children: [
						{ type: 'fixedtext', text: _('Duration') },
						{
							id: 'transitionduration',
							type: 'metricfield',
							unit: 's',
							aria: { label: _('Duration') },
							accessibility: stayingTip('D'),
						},
						{ type: 'fixedtext', text: _('Next Slide After') },
						{
							id: 'transitionnext',
							type: 'metricfield',
							unit: 's',
							aria: { label: _('Next Slide After') },
							accessibility: stayingTip('N'),
						},
					],
				},
				{
					type: 'container',
					children: [
						{
							id: 'transitionway',
							type: 'listbox',
							entries: [],
							aria: { label: _('Effect Options') },
							accessibility: stayingTip('O'),
						},
						{
							id: 'transitiontoall',
							type: 'pushbutton',
							text: _('Apply to All Slides'),
							accessibility: stayingTip('A'),
						},
					],
				},
			],
		},
		separator('transition-timing'),
	]);
}

export function animationTab(): WidgetJSON[] {
	const { big } = commandItems('presentation');
	// The gallery and the sidebar button come from effects, and just the button between them is
	// made here. No separator follows it, so it stands next to the sidebar button.
	return effects('animation', _('Animations'), [
		toolbox(big('animation-order', 'CustomAnimation', stayingTip('O'), { text: _('Order and Timing') })),
	]);
}

/**
 * The kind makes the ids, the icon and the command. For transition they are transitioneffects for
 * the view, transitioneffects-list and transitioneffects-group around it, and transitiondeck for
 * the sidebar button, with lc_transitiondeck.svg as the group's icon. Another spelling of the kind
 * would thus break the link to the gallery and to the sidebar at once.
 */
function effects(kind: string, name: string, further: WidgetJSON[] = []): WidgetJSON[] {
	const id = `${kind}effects`;
	// The entries start empty because the engine brings them. The view has no visible text, so the
	// name is its aria label.
	const view = { id, type: 'iconview', entries: [], aria: { label: name } };
	const list = {
		id: `${id}-list`,
		type: 'iconviewlist',
		cssClass: 'slide-effects',
		accessibility: stayingTip('G'),
		children: [view],
	};
	const deck = `${kind}deck`;
	// The group has no tip of its own, as the list in it already has G. What a caller adds stands
	// between the gallery's separator and the sidebar button, and it must bring its own separator
	// if it wants one at its end.
	return [
		group(`${id}-group`, name, undefined, [list], { icon: `lc_${deck}.svg` }),
		separator(id),
		...further,
		bigAction(deck, _('Show in Sidebar'), stayingTip('S'), { command: deck }),
	];
}
