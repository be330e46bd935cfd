/** The icons of the choices in border menus, drawn from the lines that each of them has. */

import { borderPresets } from '../src/protocol/borders.ts';

/** In the order of the flags. */
const paths = ['M4 3v18', 'M20 3v18', 'M3 20h18', 'M3 4h18', 'M4 12h16', 'M12 4v16'];

const drawings = borderPresets.map((flags) => {
	// What is there lies over the rest.
	const order = paths.map((_, at) => at).sort((a, b) => flags[a] - flags[b]);
	return order.map((at) => line(paths[at], flags[at] === 1)).join('');
});

function line(path: string, isThere: boolean): string {
	const look = isThere ? 'stroke-width="2"' : 'stroke-width="1" stroke-dasharray="1 2" opacity=".6"';
	return `<path d="${path}" stroke="currentColor" ${look}/>`;
}

export const borderIcons = drawings.map(
	(body, at) => [`lc_fr0${at + 1}.svg`, { body, width: 24, height: 24 }] as const,
);
