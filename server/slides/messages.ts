/** What people do in a presentation or a drawing. */

import { setClientPart, setPart } from '../../src/protocol/parts';
import { commandsOf } from '../messages/commands';
import { on } from '../messages/handler';
import type { SlidesView } from './SlidesView';

export const slideMessages = [
	on(setClientPart, (view: SlidesView, { part }) => {
		view.slide = view.document.slides.find(({ id }) => id === part) ?? view.slide;
		view.client.send(setPart.write({ part: view.slide.id }));
	}),

	...commandsOf<SlidesView>([]),
];
