/** Functions of loans and savings. Who pays has numbers below 0. */

import FormulaParser from 'fast-formula-parser';
import { numberOf } from '../values';
import { type Given, numbersOf, type OfLists, type OfValues, ofNumbers, oneOf } from './given';

const { FormulaError } = FormulaParser;

/** What 1 grows to, and what it comes to when it is paid each time, at the end (0) or at the beginning (1). */
function growth(rate: number, times: number, isEarly: number): [once: number, eachTime: number] {
	const once = (1 + rate) ** times;
	return [once, rate ? ((once - 1) / rate) * (isEarly ? 1 + rate : 1) : times];
}

function futureValue(rate: number, times: number, payment: number, present = 0, isEarly = 0): number {
	const [once, eachTime] = growth(rate, times, isEarly);
	return -(present * once + payment * eachTime);
}

function payment(rate: number, times: number, present: number, future = 0, isEarly = 0): number {
	const [once, eachTime] = growth(rate, times, isEarly);
	return -(present * once + future) / eachTime;
}

/** What is paid of the debt itself is the rest of a payment. */
function interest(rate: number, time: number, times: number, present: number, future = 0, isEarly = 0) {
	if (time < 1 || time > times) throw FormulaError.NUM;
	if (isEarly && time === 1) return 0;
	const each = payment(rate, times, present, future, isEarly);
	const due = futureValue(rate, time - 1, each, present, isEarly) * rate;
	return isEarly ? due / (1 + rate) : due;
}

/** The rate at which something comes to nothing. */
function rateFor(balance: (rate: number) => number, guess: number): number {
	let [rate, step] = [guess, 1];
	for (let tries = 0; tries < 100 && Math.abs(step) > 1e-13; tries++) {
		const [at, beside] = [balance(rate), balance(rate + 1e-6)];
		step = (at * 1e-6) / (beside - at);
		if (!at) return rate;
		// No more than all can be lost.
		rate = Math.max(rate - step, (rate - 1) / 2);
	}
	if (!(Math.abs(step) < 1e-9)) throw FormulaError.NUM;
	return rate;
}

/** `times` says when each amount is paid, in the time that the rate is for. */
const worthNow = (rate: number, amounts: readonly number[], times: (i: number) => number) =>
	amounts.reduce((all, amount, i) => all + amount / (1 + rate) ** times(i), 0);

function yearsOf(dates: Given): (i: number) => number {
	const days = numbersOf([dates]).map(Math.floor);
	return (i) => (days[i] - days[0]) / 365;
}

export const ofValues: OfValues = {
	PMT: ofNumbers(payment),
	FV: ofNumbers(futureValue),
	PV: ofNumbers((rate, times, each, future = 0, isEarly = 0) => {
		const [once, eachTime] = growth(rate, times, isEarly);
		return -(future + each * eachTime) / once;
	}),
	NPER: ofNumbers((rate, each, present, future = 0, isEarly = 0) => {
		if (!rate) return -(present + future) / each;
		const part = (each * (isEarly ? 1 + rate : 1)) / rate;
		return Math.log((part - future) / (part + present)) / Math.log(1 + rate);
	}),
	RATE: ofNumbers((times, each, present, future = 0, isEarly = 0, guess = 0.1) =>
		rateFor((rate) => futureValue(rate, times, each, present, isEarly) - future, guess),
	),
	IPMT: ofNumbers(interest),
	PPMT: ofNumbers(
		(rate, time, times, present, future = 0, isEarly = 0) =>
			payment(rate, times, present, future, isEarly) - interest(rate, time, times, present, future, isEarly),
	),
	SLN: ofNumbers((cost, rest, times) => (cost - rest) / times),
};

export const ofLists: OfLists = {
	NPV: (rate, ...amounts) => worthNow(numberOf(oneOf(rate)), numbersOf(amounts), (i) => i + 1),
	IRR: (amounts, guess = 0.1) => {
		const all = numbersOf([amounts]);
		return rateFor((rate) => worthNow(rate, all, (i) => i), numberOf(oneOf(guess)));
	},
	XNPV: (rate, amounts, dates) => worthNow(numberOf(oneOf(rate)), numbersOf([amounts]), yearsOf(dates)),
	XIRR: (amounts, dates, guess = 0.1) => {
		const [all, times] = [numbersOf([amounts]), yearsOf(dates)];
		return rateFor((rate) => worthNow(rate, all, times), numberOf(oneOf(guess)));
	},
};
