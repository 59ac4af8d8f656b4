import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Begins with the files that take long: begun last, they would leave the other workers idle. */
export function longestFirst(longest: RegExp): typeof BaseSequencer {
  return class extends BaseSequencer {
    override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
      const isLong = ({ moduleId }: TestSpecification) => Number(longest.test(moduleId));
      return (await super.sort(files)).toSorted((a, b) => isLong(b) - isLong(a));
    }
  };
}
