/** Makes the nodes of a slide's effects. What can't be made is left out with a line in the log, and the others play. */

import { console } from '../../core/console';
import type { AnimationNodeInfo } from '../../protocol/slides/animations';
import { guarded } from './assert';
import { AnimationCommandNode } from './nodes/AnimationCommandNode';
import { AnimationPathMotionNode } from './nodes/AnimationPathMotionNode';
import { AnimationTransitionFilterNode } from './nodes/AnimationTransitionFilterNode';
import { PropertyAnimationNode } from './nodes/PropertyAnimationNode';
import type { SlideOfEffects } from './SlideOfEffects';
import { BaseContainerNode } from './timing/BaseContainerNode';
import type { BaseNode } from './timing/BaseNode';
import { EffectSequence } from './timing/EffectSequence';
import { ParallelTimeContainer } from './timing/ParallelTimeContainer';
import { SequentialTimeContainer } from './timing/SequentialTimeContainer';

/**
 * One shape of constructor for all nodes, so that the tree is built without a case for each class.
 */
type NodeClass = new (
	info: AnimationNodeInfo,
	parent: BaseContainerNode | undefined,
	slide: SlideOfEffects,
) => BaseNode;

const classes = new Map<string, NodeClass>([
	['Par', ParallelTimeContainer],
	['Iterate', ParallelTimeContainer],
	['Seq', SequentialTimeContainer],
	['Animate', PropertyAnimationNode],
	['Set', PropertyAnimationNode],
	['AnimateColor', PropertyAnimationNode],
	['AnimateTransform', PropertyAnimationNode],
	['AnimateMotion', AnimationPathMotionNode],
	['TransitionFilter', AnimationTransitionFilterNode],
	['Command', AnimationCommandNode],
]);

/**
 * Only a root that can't be made gives undefined. Failures further down are caught in
 * `addChildren`, for each child by itself.
 */
export function createAnimationTree(info: AnimationNodeInfo, slide: SlideOfEffects): BaseNode | undefined {
	return guarded(() => createAnimationNode(info, undefined, slide));
}

function createAnimationNode(
	info: AnimationNodeInfo,
	parent: BaseContainerNode | undefined,
	slide: SlideOfEffects,
): BaseNode {
	// The type goes before the name: a 'Seq' that is the main sequence becomes an `EffectSequence`
	// and not a `SequentialTimeContainer`.
	const isSequence = info.nodeType === 'MainSequence' || info.nodeType === 'InteractiveSequence';
	const Node = isSequence ? EffectSequence : classes.get(info.nodeName);
	if (!Node) throw new Error(`There is no node "${info.nodeName}"`);
	const node = new Node(info, parent, slide);
	if (info.id) slide.nodes.set(info.id, node);
	// Children come after their container, as they need it as their parent. Each of them comes
	// through here again for its own children.
	if (node instanceof BaseContainerNode) addChildren(node, slide);
	return node;
}

/** An effect that lacks a part of it doesn't play, but for what it sets. */
function addChildren(container: BaseContainerNode, slide: SlideOfEffects): void {
	const { info } = container;
	// Done before the children are made, so that a target is handed down through several levels.
	const children = (info.children ?? []).map((child) => inheritTarget(child, info));
	for (const child of children) {
		if (child.nodeName === 'Audio') {
			console.warn('An effect plays without its sound');
			continue;
		}
		const node = guarded(() => createAnimationNode(child, container, slide));
		const isSpare = child.nodeName === 'Set' && children.length > 1;
		// In the root and in sequences a child that fails costs only itself. In other containers
		// the children belong together.
		const isPartOfEffect = container.parent && !(container instanceof EffectSequence);
		if (!node && isPartOfEffect && !isSpare) {
			// Emptying is enough: the container above finds no children in this one and leaves it
			// out. If an 'Animate' fails beside a 'Set', both are gone; if the 'Set' fails, the
			// 'Animate' still plays.
			container.children.length = 0;
			return;
		}
		const isEmpty = node instanceof BaseContainerNode && !node.children.length;
		if (node && (!isEmpty || node instanceof EffectSequence)) container.appendChildNode(node);
	}
}

/** What works on each part of an object works on all of it at once. */
function inheritTarget(child: AnimationNodeInfo, parent: AnimationNodeInfo): AnimationNodeInfo {
	if (child.targetElement || !parent.targetElement) return child;
	const { targetElement, subItem, title, objectName } = parent;
	// What comes later wins: the child keeps its own `subItem`, `title` and `objectName` where it
	// has them, and takes the parent's target. This is a copy, and the child's info stays as it
	// was.
	return { subItem, title, objectName, ...child, targetElement };
}
