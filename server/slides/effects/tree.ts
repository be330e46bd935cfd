/**
 * The effects of a slide as shows play them. Each step, which begins with a click or by itself, holds all effects that follow
 * it without another click, at their times.
 */

import type { AnimationNodeInfo, SlideInteraction } from '../../../src/protocol/slides/animations';
import type { PageObject } from '../../objects/PageObject';
import { linksIn } from '../../text/fields/links';
import type { Slide } from '../Slide';
import type { EffectFields } from './EffectList';
import { durationOf, presetOf, wayOf } from './presets';
import { type Target, targetsOf } from './targets';

interface Step {
	/** The object that is clicked on, where that isn't the slide itself. */
	source?: number;
	node: AnimationNodeInfo & { children: AnimationNodeInfo[] };
	/** Seconds: when its latest effects began that others play along with, and when all of it is over. */
	start: number;
	end: number;
}

/** Nothing for a slide on which nothing moves. */
export function animationsOf(slide: Slide): AnimationNodeInfo | undefined {
	const steps = stepsOf(slide);
	if (!steps.length) return undefined;
	const sequence = (
		nodeType: 'MainSequence' | 'InteractiveSequence',
		source?: number,
	): AnimationNodeInfo => ({
		nodeName: 'Seq',
		nodeType,
		children: steps.filter((step) => step.source === source).map(({ node }) => withoutDetour(node)),
	});
	const sources = new Set(steps.flatMap(({ source }) => source ?? []));
	const interactive = [...sources].map((source) => sequence('InteractiveSequence', source));
	return { nodeName: 'Par', nodeType: 'TimingRoot', children: [sequence('MainSequence'), ...interactive] };
}

function stepsOf(slide: Slide): Step[] {
	const steps: Step[] = [];
	for (const { fields } of slide.objects.effects.present) {
		if (!presetOf(fields.kind)) continue;
		for (const target of targetsOf(slide.objects, fields)) {
			const { start, delay = 0 } = fields;
			const isWithOthers = start === 'with' || start === 'after';
			if (!isWithOthers || !steps.length) steps.push(beginStep(slide, start));
			const step = steps.at(-1)!;
			if (start === 'after') step.start = step.end;
			const begin = step.start + delay;
			step.end = Math.max(step.end, begin + durationOf(fields));
			step.node.presetLabel ??= presetOf(fields.kind)!.text;
			step.node.children.push(effectNode(slide, fields, target, begin));
		}
	}
	return steps;
}

/** Most steps are a single effect that begins at once. */
function withoutDetour(step: Step['node']): AnimationNodeInfo {
	const [effect, ...others] = step.children;
	return others.length || effect.begin !== '0' ? step : { ...step, children: effect.children };
}

function beginStep(slide: Slide, start: EffectFields['start']): Step {
	// Where the object is gone that was to be clicked on, any click will do.
	const source = typeof start === 'number' && slide.objects.find([start]).length ? start : undefined;
	const byItself = start === 'with' || start === 'after';
	const click = source === undefined ? 'OnNext' : `${source}.OnClick`;
	const node: Step['node'] = {
		nodeName: 'Par',
		nodeType: byItself ? 'AfterPrevious' : 'OnClick',
		begin: byItself ? '0' : click,
		children: [],
	};
	return { source, node, start: 0, end: 0 };
}

function effectNode(slide: Slide, fields: EffectFields, target: Target, begin: number): AnimationNodeInfo {
	const { kind, path, start } = fields;
	const { text, nodes } = presetOf(kind)!;
	const { id: targetElement, title, object, paragraph } = target;
	const isText = paragraph !== undefined || object.fields.kind === 'text';
	const way = path && { path: wayOf(path, slide) };
	return {
		nodeName: 'Par',
		nodeType: start === 'with' ? 'WithPrevious' : start === 'after' ? 'AfterPrevious' : 'OnClick',
		begin: String(begin),
		presetLabel: text,
		children: nodes(String(durationOf(fields)), { isText }).map((node) => ({
			targetElement,
			title,
			...node,
			...way,
		})),
	};
}

/** Objects that a click on them does something with, from back to front. */
export function interactionsOf(slide: Slide): SlideInteraction[] {
	const { objects: page } = slide;
	const sources = new Set(page.effects.present.map(({ fields }) => fields.start));
	return page.objects.flatMap((object) => {
		const { id, fields } = object;
		const box = fields.link || sources.has(id) ? page.boxOf([object]) : undefined;
		const place = box && { x: box.minX, y: box.minY, width: box.width, height: box.height };
		return [
			...(place ? [{ id: String(id), ...place, link: fields.link }] : []),
			...linksInTexts(slide, object),
		];
	});
}

/** Those of letters, in the object itself, in what it groups, and in cells. */
function linksInTexts(slide: Slide, object: PageObject): SlideInteraction[] {
	const id = String(object.id);
	return slide.objects
		.withMembers([object])
		.flatMap((member) => [member, ...member.cells.flat()])
		.flatMap((written) =>
			linksIn(written.text?.paragraphs ?? []).flatMap(({ link, range: { from, to } }) =>
				slide
					.textOf(written)
					.layout.selectionBetween(from, to)
					.map(([x, y, width, height]) => ({ id, x, y, width, height, link, ofLetters: true })),
			),
		);
}
