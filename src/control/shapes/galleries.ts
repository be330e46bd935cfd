/** The popups in which people choose what to draw: shapes, lines, connectors, and what is drawn by hand. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { CloseAllDropdowns } from '../jsdialog/dropdown/openDropdowns';
import { part } from '../jsdialog/layout/frames';
import { htmlPopups } from '../menus/htmlPopups';
import { type Choice, type ChoiceGroup, connectors, curves, lines, shapeGroups } from './choices';
import { formControls } from './formControls';
import './galleries.css';

const SVG = 'http://www.w3.org/2000/svg';

const asOneGroup = (choices: Choice[]): ChoiceGroup[] => [{ name: '', choices }];

const galleries: Record<string, { columns: number; groups: () => ChoiceGroup[] }> = {
	insertshapespopup: { columns: 10, groups: shapeGroups },
	insertlinespopup: { columns: 5, groups: () => asOneGroup(lines()) },
	// A row for each way to run
	insertconnectorspopup: { columns: 7, groups: () => asOneGroup(connectors()) },
	insertcurvespopup: { columns: 4, groups: () => asOneGroup(curves()) },
	insertcontrolspopup: { columns: 5, groups: () => asOneGroup(formControls()) },
};

function gallery(id: string, close: () => void): HTMLElement {
	const { columns, groups } = galleries[id];
	// A sheet may have had none yet, and people draw the first one as they do all others.
	const objects = app.definitions.loadObjects();
	objects.catch(app.console.error);
	const container = document.createElement('div');
	container.className = 'shape-gallery';
	const commands = new Map<Element, string>();
	/** The arrow keys go through all groups. */
	let row = 0;
	for (const { name, choices } of groups()) {
		if (name) part('div', 'shape-gallery-title', container).textContent = name;
		const grid = part('div', 'shape-gallery-choices', container);
		grid.style.gridTemplateColumns = `repeat(${columns}, auto)`;
		choices.forEach((choice, at) => {
			const button = part('button', '', grid);
			button.type = 'button';
			button.ariaLabel = button.title = choice.name;
			button.setAttribute('index', `${row + Math.floor(at / columns)}:${at % columns}`);
			button.append(pictureOf(choice));
			commands.set(button, choice.command);
		});
		row += Math.ceil(choices.length / columns);
	}
	const commandAt = (target: EventTarget | null) =>
		target instanceof Element ? commands.get(target.closest('button')!) : undefined;
	// Who chooses it sees from the first moment what they draw.
	for (const type of ['mouseover', 'focusin'] as const) {
		container.addEventListener(type, ({ target }) => {
			const command = commandAt(target);
			if (command) app.definitions.objects?.ClassicShapeCreateContext.lookAhead(command);
		});
	}
	container.addEventListener('click', ({ target }) => {
		const command = commandAt(target);
		if (!command) return;
		close();
		CloseAllDropdowns();
		// First, as the document's own keys may go to what begins now.
		app.map.focusDocument();
		const run = () => app.map.sendVyxCommand(`.vyx:${command}`);
		// On a slow line what draws them is still on its way. The server alone would put the shape beside the cursor.
		const isAwaited = RenderManager.drawsFromObjects() && !app.definitions.objects;
		if (isAwaited) objects.then(run, run);
		else run();
	});
	return container;
}

function pictureOf({ path, area }: Choice): SVGElement {
	const svg = document.createElementNS(SVG, 'svg');
	svg.setAttribute('viewBox', '-8 -8 116 116');
	svg.ariaHidden = 'true';
	const add = (data: string, name: string) => {
		const drawn = document.createElementNS(SVG, 'path');
		drawn.setAttribute('class', name);
		drawn.setAttribute('d', data);
		svg.append(drawn);
	};
	if (area) add(area, area === path ? 'shape-area' : 'line-end');
	add(path, 'shape-line');
	return svg;
}

for (const id of Object.keys(galleries)) {
	htmlPopups.set(id, ({ closeCallback }) => gallery(id, closeCallback!));
}
