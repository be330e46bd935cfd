import { on } from '../../../app/connection/messageTable';
import { app } from '../../../core/app';
import { setPart, slideSections } from '../../../protocol/parts';

export const partMessages = [
	on(setPart, (layer, { part }) => layer._onSetPartMsg(part)),
	on(slideSections, (layer, sections) => {
		app.slidra.sections = sections;
		layer._map.fire('updatesections', { sections });
	}),
];
