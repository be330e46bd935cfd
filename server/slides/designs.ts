/** Looks that a presentation can have as a whole: a ground on the master page, and letters that go with it. */

import type { StoredObject } from '../objects/fields';
import { hexOf, withLook } from '../text/looks/letterLooks';
import type { Edit } from '../undo/edits';
import type { Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';
import type { PageSize } from './size';

export interface Design {
	name: string;
	ground: string;
	accent: string;
	/** Black ones, as on new slides, can be read there, too. */
	letters: number;
}

const designs: readonly Design[] = [
	{ name: 'Blue', ground: '#DCE9FA', accent: '#1F5FBF', letters: 0x0b3566 },
	{ name: 'Sand', ground: '#F7EBD8', accent: '#C8843C', letters: 0x5a3413 },
	{ name: 'Forest', ground: '#E1F1E3', accent: '#2E8B57', letters: 0x12492a },
];

/** For who chooses one. */
export function designTemplates(): { templates: { name: string; thumbnail: string }[] } {
	return {
		templates: designs.map((design) => ({ name: design.name, thumbnail: pictureOf(design) })),
	};
}

export function designNamed(name: unknown): Design | undefined {
	return designs.find((design) => design.name === name);
}

const rectangle = (color: string, width: number, height: number): StoredObject => ({
	kind: 'shape',
	shape: 'BasicShapes.rectangle',
	transform: [width, 0, 0, height, 0, 0],
	fill: { color },
});

/** What lies on the master page. The ground has the name of the design. */
export function objectsOf({ name, ground, accent }: Design, { width, height }: PageSize): StoredObject[] {
	return [
		// Behind a video there.
		{ ...rectangle(ground, width, height), z: -2, name },
		rectangle(accent, 420, height),
	];
}

/** All slides get it. Where it is there already, what people have coloured since stays, and only `added` ones follow. */
export function applyDesign(
	document: SlidesDocument,
	edit: Edit,
	design: Design,
	added: readonly Slide[],
): void {
	const { master, slides } = document;
	const isThere = master.designName === design.name;
	if (!isThere) master.setDesign(edit, design);
	for (const slide of isThere ? added : slides) {
		for (const { text, fields, cells } of slide.objects.objects) {
			// Letters on a colour of their own were chosen for that.
			const texts = fields.fill ? [] : [text, ...cells.flat().map((cell) => cell.text)];
			for (const each of texts) {
				each?.changeMarks(edit, { paragraph: 0, offset: 0 }, each.end, (marks) =>
					withLook(marks, { colour: design.letters }),
				);
			}
		}
	}
}

/** Without letters, which would need a font. */
function pictureOf({ ground, accent, letters }: Design): string {
	const bars = [
		[14, 14, 52, 7],
		[14, 28, 66, 3],
		[14, 35, 58, 3],
	].map(([x, y, width, height]) => `<rect x="${x}" y="${y}" width="${width}" height="${height}"/>`);
	const svg =
		'<svg xmlns="http://www.w3.org/2000/svg" width="96" height="54">' +
		`<path fill="${ground}" d="M0 0h96v54H0z"/><path fill="${accent}" d="M0 0h4v54H0z"/>` +
		`<g fill="${hexOf(letters)}">${bars.join('')}</g></svg>`;
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
