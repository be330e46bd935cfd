/**
 * Writes our icons to `images/`, for the dark theme to `images/dark/`, and all of them once more into one file, which
 * the bars are drawn from. The rest of the package stays out.
 */

import fluent from '@iconify-json/fluent/icons.json' with { type: 'json' };
import info from '@iconify-json/fluent/info.json' with { type: 'json' };
import type { Plugin } from 'vite';
import type { IconFile } from '../src/app/icons/iconFile.ts';
import { borderIcons } from './borderIcons.ts';
import { drawings } from './drawings.ts';
import { letterIcons } from './letterIcons.ts';
import { icons } from './table.ts';

const known: Record<string, Drawing> = { ...fluent.icons, ...drawings };

/**
 * Folders with the colour of their strokes. The slash at the end is needed, as the file's name is
 * put right behind it.
 */
const strokes = { 'images/': '#3d444d', 'images/dark/': '#dfe3e8' };

interface Drawing {
	body: string;
	width?: number;
	height?: number;
}

export function writeIcons(): Plugin {
	return {
		name: 'write-icons',
		apply: 'build',
		generateBundle() {
			const ofPackage = Object.entries(icons).map(([name, icon]) => [name, drawingOf(icon)] as const);
			const file: IconFile = { strokes, icons: {} };
			for (const [name, drawing] of [...ofPackage, ...borderIcons, ...letterIcons]) {
				// An icon that doesn't state its size has the one that holds for the whole
				// package.
				const { body, width = fluent.width, height = fluent.height } = drawing;
				const icon = `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 ${width} ${height}">${body}</svg>`;
				// Here currentColor stays, and the colours go along in the same file. The single
				// files get theirs put in, as an SVG that is shown as an image takes no colour
				// from the page.
				file.icons[name] = icon;
				for (const [folder, stroke] of Object.entries(strokes)) {
					const source = icon.replaceAll('currentColor', stroke);
					this.emitFile({ type: 'asset', fileName: folder + name, source });
				}
			}
			this.emitFile({ type: 'asset', fileName: 'images/icons.json', source: JSON.stringify(file) });
			const notice = `${info.name}, by ${info.author.name}: ${info.license.title} license, ${info.license.url}\n`;
			this.emitFile({ type: 'asset', fileName: 'images/LICENSE.txt', source: notice });
		},
	};
}

/**
 * Prefers the drawing for 24, then the one for 20, which the viewBox enlarges, then the bare name,
 * which our own drawings have: "copy" is first looked for as "copy-24-regular". An unknown name
 * ends the build.
 */
function drawingOf(icon: string): Drawing {
	const drawing = known[`${icon}-24-regular`] ?? known[`${icon}-20-regular`] ?? known[icon];
	if (!drawing) throw new Error(`The package has no icon "${icon}"`);
	return drawing;
}
