/*
 * Ties server messages about parts, sections and linked slides to what handles them. The first two
 * call methods of the layer; the others ignore it and pass their content on through app or events
 * of the map.
 */
import { on, onAnytime } from '../../../app/connection/messageTable';
import { soundEntries } from '../../../app/connection/soundEntries';
import { app } from '../../../core/app';
import { setPart, slideSections } from '../../../protocol/parts';
import { linkToken, remoteAnswer, remoteLinks } from '../../../protocol/slides/sources';
import type { SlidraTileLayer } from './SlidraTileLayer';

export const partMessages = [
	on(setPart, (layer, { part }) => layer._onSetPartMsg(part)),
	on(slideSections, (layer, sections) => (layer as SlidraTileLayer)._takeSections(sections)),

	// Whoever takes slides from elsewhere follows these from the map.
	onAnytime(linkToken, (token) => {
		app.linkToken = token || undefined;
	}),
	onAnytime(remoteLinks, (links) => {
		// Entries without a persistentLink don't count as sound. The list is stored before the
		// event, so listeners already find the new one.
		app.remoteLinks = soundEntries('link', links, ({ persistentLink }) => Boolean(persistentLink));
		app.map.fire('remotelinks');
	}),
	onAnytime(remoteAnswer, ({ link, text }, _line, payload) => {
		app.map.fire('remotedoccommandresult', { source: link, textMsg: text, imgBytes: payload, imgIndex: 0 });
	}),
];
