/** What people do with slides that follow others. */

import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import type { SlideLinkEntry } from '../../protocol/slides/links';
import { LinkUpdate } from './LinkUpdate';

/**
 * The handlers read app.map when an action runs, not when this module loads.
 */
export const linkActions: ActionRow[] = [
	['updateslidelinks', () => LinkUpdate.updateAll(app.map)],
	['updatelinkedslide', () => update(app.map.slideLinks?.currentPart())],
	['updatelinkedsection', () => update(linkAround('section'))],
	['updatelinkedpresentation', () => update(linkAround('presentation'))],
	[
		'unlinkslide',
		() => {
			const { slideLinks } = app.map;
			// Without slideLinks the whole call is skipped, its argument included.
			slideLinks?.breakLink(slideLinks.currentPart());
		},
	],
];

/**
 * The id is undefined without slideLinks or when no link has the wanted unit; nothing is sent
 * then.
 */
function update(id: string | undefined): void {
	if (id) LinkUpdate.update(app.map, { kind: 'slides', id });
}

/** Of what holds the slide that is shown. */
function linkAround(unit: SlideLinkEntry['unit']): string | undefined {
	const { slideLinks } = app.map;
	// Takes the first link of that unit.
	return slideLinks?.linksOf(slideLinks.currentPart()).find((link) => link.unit === unit)?.id;
}
