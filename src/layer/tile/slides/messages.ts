import { on } from '../../../app/connection/messageTable';
import { setPart, slideSections } from '../../../protocol/parts';
import type { SlidraTileLayer } from './SlidraTileLayer';

export const partMessages = [
	on(setPart, (layer, { part }) => layer._onSetPartMsg(part)),
	on(slideSections, (layer, sections) => (layer as SlidraTileLayer)._takeSections(sections)),
];
