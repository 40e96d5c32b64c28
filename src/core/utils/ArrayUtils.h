#pragma once

#include <cstddef>
#include <vector>

/// Lines of a table that is a list of lists.
namespace ArrayUtils {
/// All of `matrix[columnIndex]`.
template <class T>
std::vector<T> GetColumn(const std::vector<std::vector<T>>& matrix, int columnIndex)
{
    return matrix[size_t(columnIndex)];
}

/// What every column has at `rowIndex`.
template <class T>
std::vector<T> GetRow(const std::vector<std::vector<T>>& matrix, int rowIndex)
{
    std::vector<T> row;
    for (const std::vector<T>& column : matrix)
        row.push_back(column[size_t(rowIndex)]);
    return row;
}
} // namespace ArrayUtils
