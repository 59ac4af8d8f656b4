import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Runs the slowest files first. If they ran last, the other workers would be idle. */
export function longestFirst(longest: RegExp): typeof BaseSequencer {
  return class extends BaseSequencer {
    override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
      const isLong = ({ moduleId }: TestSpecification) => Number(longest.test(moduleId));
      return (await super.sort(files)).toSorted((a, b) => isLong(b) - isLong(a));
    }
  };
}
