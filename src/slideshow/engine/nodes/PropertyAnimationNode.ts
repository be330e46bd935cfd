/** Changes one attribute of an object, at once or over time: "Set", "Animate", "AnimateColor" and "AnimateTransform". */

import type { AnimationNodeInfo } from '../../../protocol/slides/animations';
import { ContinuousActivity } from '../activities/ContinuousActivity';
import type { Moment } from '../activities/course';
import { DiscreteActivity } from '../activities/DiscreteActivity';
import { valuesOverTime } from '../activities/valuesOverTime';
import type { Activity } from '../clock/ActivityQueue';
import { type AnimatedValue, type Attribute, attributeNamed, transformNamed } from '../elements/attributes';
import type { SlideOfEffects } from '../SlideOfEffects';
import type { BaseContainerNode } from '../timing/BaseContainerNode';
import { AnimationBaseNode } from './AnimationBaseNode';

/**
 * The attribute does the reading and writing, and the values tell what to write at which moment;
 * this class joins the two.
 */
export class PropertyAnimationNode extends AnimationBaseNode {
	private readonly attribute: Attribute;
	private valueBefore?: AnimatedValue;

	constructor(info: AnimationNodeInfo, parent: BaseContainerNode | undefined, slide: SlideOfEffects) {
		super(info, parent, slide);
		const { nodeName, attributeName, transformType } = info;
		const isTransform = nodeName === 'AnimateTransform';
		// Unknown names throw here, while the node is being built, and not when it begins.
		this.attribute = isTransform ? transformNamed(transformType) : attributeNamed(attributeName);
	}

	override tellOfVisibility(): void {
		const { attributeName, to } = this.info;
		// Compared without regard to case, as the lookup of attributes does it.
		if (attributeName?.toLowerCase() === 'visibility') this.element.expectVisibility(to === 'visible');
	}

	protected override createActivity(): Activity {
		// The callback can be taken out of the object because it is an arrow function and keeps
		// its this.
		const { attribute, element, course, onActivityEnd } = this;
		// Read before anything is shown, and anew at each activation, so giveBack() returns to
		// what stood there just before this run.
		this.valueBefore = attribute.get(element);
		const values = valuesOverTime(this.info, attribute, element);
		const show = (moment: Moment) => attribute.set(element, values.at(moment));
		const { context } = this.slide;
		// Stepped values change only at their own times, so they get an activity that is given
		// those times; the others follow the clock.
		if (values.isStepped) return new DiscreteActivity(context, course, values.times, show, onActivityEnd);
		return new ContinuousActivity(context.timerEventQueue.getTimer(), course, show, onActivityEnd);
	}

	protected override giveBack(): void {
		// Writes through the same attribute, so other changes to the object stay. If nothing was
		// read before, there is nothing to put back.
		if (this.valueBefore !== undefined) this.attribute.set(this.element, this.valueBefore);
	}
}
